#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "match/BattleSceneParam.h"

namespace Ostra {

// Functions that set the parameters of a battle against a stage. There is one function for each table of stages. `id`:
// id of the stage in that table. If the table doesn't contain the id, the functions throw.
namespace Stages {

// Returns the level of the defenders from the name of a stage map, such as 8 for "camp_8".
int32_t levelOf(std::string_view map);

// The lineup with which a typical player attacks defenders of a certain level.
struct TypicalLineup {
  int32_t heroes = 1, level = 1;
};
TypicalLineup lineupAgainst(int32_t level);

// Returns the names of the files of all stages in the tables, such as "camp_8". The value tells whether a stage with
// this file is won by destroying buildings.
std::map<std::string, bool> files();

using StageSetup = void(BattleSceneParam& param, const std::string& id);

// Each line declares a function of the type StageSetup, for the stages of one table.
StageSetup level;      // stages of the table PVE_LEVEL
StageSetup plunder;    // stages of the table PlunderStage
StageSetup quest;      // stages of the table QuestStage
StageSetup story;      // stages of the table Stage
StageSetup event;      // stages of the table StageEvent
StageSetup challenge;  // stages of the table PVE_Challenge_Mission
StageSetup examine;    // stages of the table Examine

// Sets up a battle with lent heroes only. `id`: id in the table Stage.
void guide(BattleSceneParam& param, const std::string& id, const std::vector<std::shared_ptr<HeroData>>& heroes);

}  // namespace Stages

}  // namespace Ostra
