#pragma once

#include <memory>
#include <string>

#include "assets/LoadAssetManager.h"
#include "buildings/MapRawData.h"
#include "core/Singletons.h"
#include "ground/GameMapRoot.h"
#include "objects/Routine.h"
#include "town/MapScript.h"

namespace Ostra {

// Loads the map of a scene over several frames, with its assets, its ground and its buildings.
class GameMapManager : public Singleton<GameMapManager> {
public:
  enum class LoadMapStatus {
    None,
    GetNeedLoadAssets,
    LoadAsesting,
    StartLoadMap,
    LoadMaping,
    CreateBuildAndHero,
    CreateBuildAndHeroing,
    CombineBuild,
    CombineBuilding,
    CreateUnit,
    RefreshPlayerBuildData,
    Finished,
    End
  };

  // The map to load, with callbacks for the progress, 0 to 1, and for the end.
  struct Request {
    std::string mapName, wallTextureName, mapGridInfoName;
    std::shared_ptr<MapRawData> mapRawData;
    Callback<float> onLoadProgressChange;
    Callback<> onLoadFinished;
  };
  void Load(Request request);  // call Dispose before loading another map
  void Dispose();
  Routine LoadInternalMap(Callback<> onFinished);  // loads the inside of the town hall, beside the loaded city

  bool IsLoad() const { return isLoad_; }
  LoadMapStatus loadMapStatus() const { return status_; }
  const std::string& MapName() const { return request_.mapName; }
  const std::string& MapGridInfoName() const { return request_.mapGridInfoName; }
  const std::string& WallTextureName() const { return request_.wallTextureName; }
  void ShowCityWall(bool isWhole);                  // false: shows the wall as a ruin, before the gate is repaired
  void ChangeWallTexture(const std::string& name);  // changes the texture of the intact wall

  Ref<Ostra::MapScript> MapScript, InternalMapScript;
  Ref<GameMapRoot> Root;

private:
  Routine load();
  Routine loadGround();
  void placeHall();
  Routine createBuildings();
  Routine combineBuildings();
  std::vector<NeedLoadAssetsItem> neededAssets() const;
  void advanceTo(LoadMapStatus status);

  Request request_;
  bool isLoad_ = false;
  LoadMapStatus status_ = LoadMapStatus::None;
  RoutineHandle loading_;
};

}  // namespace Ostra
