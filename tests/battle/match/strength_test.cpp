#include <charconv>
#include <fstream>
#include <sstream>

#include "WorldTest.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/HeroHelper.h"
#include "heroes/LineupData.h"
#include "heroes/PlayerHeroData.h"
#include "tables/ContentTables.h"
#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/PlunderStageTableItem.h"
#include "tables/StageEventTableItem.h"
#include "tables/StageTableItem.h"
#include "tables/heroTableItem.h"

namespace Ostra {
namespace {

// What players read beside a stage is what the heroes who defend it are worth.
class StageStrength : public WorldTest {
protected:
  StageStrength() {
    loadTables();
    GameData::PlayerHeroData::Instance().Load({}, {});
    GameData::LineupData::Instance().Load({}, {});
  }

  static float strengthAt(int32_t level) {
    float sum = 0;
    for (const heroTableItem& row : ExcelData::GetheroDic())
      sum += static_cast<float>(HeroHelper::GetHeroBattleValue(
          *HeroDataHelper::NewHeroData(1, std::string(row.ListID), level), BattleLineupType::Attack));
    return sum / static_cast<float>(ExcelData::GetheroDic().size());
  }

  // A line like "Hero 23 18 5-" puts one there from a level on.
  static int heroesIn(const std::string& drawing, int32_t level) {
    std::ifstream file("content/cities/" + drawing + ".txt");
    int heroes = 0;
    for (std::string line, what, row, column; std::getline(file, line);) {
      std::istringstream words(line);
      int32_t first = 0;
      words >> what >> row >> column >> first;
      heroes += what == "Hero" && level >= first;
    }
    return heroes;
  }

  template <class Table>
  static void check(const Table& table, auto map) {
    constexpr float kTenth = 0.1f;
    for (const auto& row : table) {
      const std::string_view name = (row.*map).view(), digits = name.substr(name.rfind('_') + 1);
      int32_t level = 0;
      std::from_chars(digits.data(), digits.data() + digits.size(), level);
      const float wanted =
          strengthAt(level) * static_cast<float>(heroesIn(std::string(name.substr(0, name.rfind('_'))), level));
      EXPECT_NEAR(static_cast<float>(row.BattleValue), wanted, wanted * kTenth) << row.ListID.view();
    }
  }
};

TEST_F(StageStrength, IsThatOfItsDefenders) {
  check(ExcelData::GetStageDic(), &StageTableItem::StageFile);
  check(ExcelData::GetStageEventDic(), &StageEventTableItem::StageFile);
  check(ExcelData::GetPVE_Challenge_MissionDic(), &PVE_Challenge_MissionTableItem::StageFile);
  check(ExcelData::GetPVE_LEVELDic(), &PVE_LEVELTableItem::level_file);
  check(ExcelData::GetPlunderStageDic(), &PlunderStageTableItem::StageFile);
}

}  // namespace
}  // namespace Ostra
