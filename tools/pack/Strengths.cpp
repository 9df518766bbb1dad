// What players read beside a stage: how strong a lineup should be that comes there, reckoned as their own is. So the
// column BattleValue stands in no text.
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

int32_t strengthOf(const Stages::Lineup& lineup) {
  const auto heroes = ExcelData::GetheroDic();
  float all = 0;
  for (const heroTableItem& row : heroes)
    all += static_cast<float>(HeroHelper::GetHeroBattleValue(
        *HeroDataHelper::NewHeroData(1, row.ListID.str(), lineup.level), BattleLineupType::Attack));
  return toInt(static_cast<float>(lineup.heroes) * all / static_cast<float>(heroes.size()));
}

}  // namespace

void packStrengths(Packing& packing) {
  GameData::PlayerHeroData::Instance().Load({}, {});  // nobody has anything that would make them stronger
  GameData::LineupData::Instance().Load({}, {});
  for (const auto& [name, table] : packing.tables) {
    if (!table->schema().column(kStrength)) continue;
    const char* const map = table->schema().column("StageFile") ? "StageFile" : "level_file";
    for (const TextTable::Row& row : table->rows())
      table->set(
          row, kStrength, std::to_string(strengthOf(Stages::lineupAgainst(Stages::levelOf(table->cell(row, map))))));
    packing.take(*table);
  }
}
