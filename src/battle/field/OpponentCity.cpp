#include "field/OpponentCity.h"

#include "tables/TableHelper.h"
#include "town/MapRawDataSceneLoader.h"

namespace Ostra {

std::shared_ptr<MapRawDataSceneLoader> opponentCityLoader(const BattleSceneParam& battle) {
  return std::make_shared<MapRawDataSceneLoader>(MapRawDataSceneLoader::Map{.sceneName = "GameMap",
      .mapName = battle.MapName,
      .wallTextureName = TableHelper::GetWallTextureName(battle.Defender->PlayerData.title),
      .mapGridInfoName = battle.MapGridInfoName,
      .contents = battle.Defender->PlayerMapRawData});
}

}  // namespace Ostra
