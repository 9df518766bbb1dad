#pragma once

#include <memory>
#include <string>
#include <vector>

#include "match/BattleSceneParam.h"

namespace Ostra {

// Functions that set the parameters of a battle, one for each table of stages. `id` is a row of the table. They throw
// if the row doesn't exist.
namespace Stages {

// Returns the level of the defenders from the name of a stage map, such as 8 for "camp_8".
int32_t levelOf(std::string_view map);

// The heroes that a typical player has when they reach defenders of this level.
struct TypicalLineup {
  int32_t heroes = 1, level = 1;
};
TypicalLineup lineupAgainst(int32_t level);

using Filler = void(BattleSceneParam& param, const std::string& id);

// Each line declares a function of the type Filler. The comment names its table.
Filler level;      // PVE_LEVEL
Filler plunder;    // PlunderStage
Filler quest;      // QuestStage
Filler story;      // Stage
Filler event;      // StageEvent
Filler challenge;  // PVE_Challenge_Mission
Filler examine;    // Examine

// A battle with lent heroes only. `id` is a row of Stage.
void guide(BattleSceneParam& param, const std::string& id, const std::vector<std::shared_ptr<HeroData>>& heroes);

}  // namespace Stages

}  // namespace Ostra
