// Computes the combat power that the game recommends for each stage, in the same way as that of the player's lineup.
// Therefore no .tsv file has the column BattleValue.
#include "Packing.h"
#include "TsvTable.h"
#include "WinningLevels.h"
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

// Returns the lineup that players usually have at this stage. If content/strengths.txt shows that heroes of a lower
// level can win on the map, the lineup has that lower level.
Stages::TypicalLineup lineupFor(const std::string& map, const WinningLevels& measured) {
  Stages::TypicalLineup lineup = Stages::lineupAgainst(Stages::levelOf(map));
  if (measured.knows(map)) lineup.level = std::min(lineup.level, measured.against(map, lineup.heroes).level);
  return lineup;
}

int32_t strengthOf(const Stages::TypicalLineup& lineup) {
  const auto heroes = ExcelData::GetheroDic();
  float all = 0;
  for (const heroTableItem& row : heroes)
    all += static_cast<float>(HeroHelper::GetHeroBattleValue(
        *HeroDataHelper::NewHeroData(1, row.ListID.str(), lineup.level), BattleLineupType::Attack));
  return toInt(static_cast<float>(lineup.heroes) * all / static_cast<float>(heroes.size()));
}

}  // namespace

void packStrengths(Packing& packing) {
  GameData::PlayerHeroData::Instance().Load({}, {});  // an empty player, so that nothing gives a bonus
  GameData::LineupData::Instance().Load({}, {});
  const WinningLevels measured(packing.content / "strengths.txt");
  for (const auto& [name, table] : packing.tables) {
    if (!table->schema().column(kStrength)) continue;
    const char* const map = table->schema().column("StageFile") ? "StageFile" : "level_file";
    for (const TsvTable::Row& row : table->rows())
      table->set(row, kStrength, std::to_string(strengthOf(lineupFor(table->cell(row, map), measured))));
    packing.take(*table);
  }
}
