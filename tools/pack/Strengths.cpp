// What players read beside a stage: how strong those are who defend it. It is reckoned as the strength of their own, so
// the column BattleValue stands in no text.
#include "Drawing.h"
#include "Packing.h"
#include "TextTable.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/HeroHelper.h"
#include "heroes/LineupData.h"
#include "heroes/PlayerHeroData.h"
#include "match/Stages.h"
#include "tables/ExcelData.h"
#include "tables/heroTableItem.h"

using namespace Ostra;

namespace {

constexpr const char* kStrength = "BattleValue";
constexpr size_t kLineup = 5;  // where the stage was drawn in the client

// That of so many heroes of the stage's level.
int32_t strengthOf(size_t defenders, int32_t level) {
  const auto heroes = ExcelData::GetheroDic();
  float all = 0;
  for (const heroTableItem& row : heroes)
    all += static_cast<float>(HeroHelper::GetHeroBattleValue(
        *HeroDataHelper::NewHeroData(1, row.ListID.str(), level), BattleLineupType::Attack));
  return toInt(static_cast<float>(defenders) * all / static_cast<float>(heroes.size()));
}

}  // namespace

void packStrengths(Packing& packing) {
  GameData::PlayerHeroData::Instance().Load({}, {});  // nobody has anything that would make them stronger
  GameData::LineupData::Instance().Load({}, {});
  for (const auto& [name, table] : packing.tables) {
    if (!table->schema().column(kStrength)) continue;
    const char* const map = table->schema().column("StageFile") ? "StageFile" : "level_file";
    for (const TextTable::Row& row : table->rows()) {
      const std::string stage = table->cell(row, map);
      const int32_t level = Stages::levelOf(stage);
      const std::filesystem::path drawing = packing.content / "cities" / (stage.substr(0, stage.rfind('_')) + ".txt");
      const size_t defenders = exists(drawing) ? Drawing(drawing).stage(level).heroes.size() : kLineup;
      table->set(row, kStrength, std::to_string(strengthOf(defenders, level)));
    }
    packing.take(*table);
  }
}
