#pragma once

#include <memory>
#include <string>
#include <vector>

#include "match/BattleSceneParam.h"

namespace Ostra {

// How a battle against a stage is fought, for each table of stages. `id` is a row's; one that isn't there throws.
namespace Stages {

// A stage's map is a drawing with the level of its defenders: "camp_8".
int32_t levelOf(std::string_view map);

// Whom a player leads by the time when he meets defenders of this level.
struct Lineup {
  int32_t heroes = 1, level = 1;
};
Lineup lineupAgainst(int32_t level);

using Filler = void(BattleSceneParam& param, const std::string& id);

Filler level;      // PVE_LEVEL
Filler plunder;    // PlunderStage
Filler quest;      // QuestStage
Filler story;      // Stage
Filler event;      // StageEvent
Filler challenge;  // PVE_Challenge_Mission
Filler examine;    // Examine

// A row of Stage, fought with lent heroes alone.
void guide(BattleSceneParam& param, const std::string& id, const std::vector<std::shared_ptr<HeroData>>& heroes);

}  // namespace Stages

}  // namespace Ostra
