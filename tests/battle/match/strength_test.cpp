#include <charconv>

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

// What players read beside a stage is what five heroes of its level are worth.
class StageStrength : public WorldTest {
protected:
  StageStrength() {
    loadTables();
    GameData::PlayerHeroData::Instance().Load({}, {});
    GameData::LineupData::Instance().Load({}, {});
  }

  static float strengthAt(int32_t level) {
    constexpr int kLineup = 5;
    float sum = 0;
    for (const heroTableItem& row : ExcelData::GetheroDic())
      sum += static_cast<float>(HeroHelper::GetHeroBattleValue(
          *HeroDataHelper::NewHeroData(1, std::string(row.ListID), level), BattleLineupType::Attack));
    return kLineup * sum / static_cast<float>(ExcelData::GetheroDic().size());
  }

  template <class Table>
  static void check(const Table& table, auto map) {
    constexpr float kTenth = 0.1f;
    for (const auto& row : table) {
      const std::string_view name = (row.*map).view(), digits = name.substr(name.rfind('_') + 1);
      int32_t level = 0;
      std::from_chars(digits.data(), digits.data() + digits.size(), level);
      const float wanted = strengthAt(level);
      EXPECT_NEAR(static_cast<float>(row.BattleValue), wanted, wanted * kTenth) << row.ListID.view();
    }
  }
};

TEST_F(StageStrength, IsThatOfFiveHeroesOfItsLevel) {
  check(ExcelData::GetStageDic(), &StageTableItem::StageFile);
  check(ExcelData::GetStageEventDic(), &StageEventTableItem::StageFile);
  check(ExcelData::GetPVE_Challenge_MissionDic(), &PVE_Challenge_MissionTableItem::StageFile);
  check(ExcelData::GetPVE_LEVELDic(), &PVE_LEVELTableItem::level_file);
  check(ExcelData::GetPlunderStageDic(), &PlunderStageTableItem::StageFile);
}

}  // namespace
}  // namespace Ostra
