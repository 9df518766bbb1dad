#pragma once

#include <functional>
#include <memory>

#include "match/BattleSceneParam.h"

namespace Ostra {

class MapRawDataSceneLoader;

// Brings the map of a battle, with the defender's city on it: the loader of its scene.
std::shared_ptr<MapRawDataSceneLoader> opponentCityLoader(const BattleSceneParam& battle);

}  // namespace Ostra
