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
#include "rules/Stages.h"
#include "tables/ExcelData.h"
#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/PlunderStageTableItem.h"
#include "tables/StageEventTableItem.h"
#include "tables/StageTableItem.h"
#include "tables/heroTableItem.h"

using namespace Ostra;

namespace {

// Returns the weakest usual lineup that wins 8 of 10 battles at a stage, as content/strengths.txt says. If the file
// doesn't have such a lineup yet, the heroes have the level of the defenders.
Stages::TypicalLineup lineupFor(
    const std::string& stage, int32_t level, int32_t mostHeroes, const WinningLevels& measured) {
  Stages::TypicalLineup lineup = Stages::lineupAgainst(level);
  lineup.heroes = std::min(lineup.heroes, mostHeroes);
  if (!measured.knows(stage)) return lineup;
  const int32_t safe = measured.against(stage, lineup.heroes).safeLevel;
  if (safe != WinningLevels::kNever) lineup.level = safe;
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

template <class Row>
void addStrengths(
    Packing& packing, const Ostra::Table<Row>& stages, TableText Row::* map, const WinningLevels& measured) {
  TsvTable& table = *packing.tables.at(Row::TableName);
  for (const Row& stage : stages) {
    const std::string id(stage.ListID);
    const Stages::TypicalLineup lineup =
        lineupFor(id, Stages::levelOf((stage.*map).view()), rules::mostHeroes(stage), measured);
    table.set(*table.row(id), "BattleValue", std::to_string(strengthOf(lineup)));
  }
  packing.take(table);
}

}  // namespace

void packStrengths(Packing& packing) {
  GameData::PlayerHeroData::Instance().Load({}, {});  // an empty player, so that nothing gives a bonus
  GameData::LineupData::Instance().Load({}, {});
  const WinningLevels measured(packing.content / "strengths.txt");
  addStrengths(packing, ExcelData::GetStageDic(), &StageTableItem::StageFile, measured);
  addStrengths(packing, ExcelData::GetStageEventDic(), &StageEventTableItem::StageFile, measured);
  addStrengths(packing, ExcelData::GetPlunderStageDic(), &PlunderStageTableItem::StageFile, measured);
  addStrengths(packing, ExcelData::GetPVE_LEVELDic(), &PVE_LEVELTableItem::level_file, measured);
  addStrengths(packing, ExcelData::GetPVE_Challenge_MissionDic(), &PVE_Challenge_MissionTableItem::StageFile, measured);
}
