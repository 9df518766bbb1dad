#pragma once

#include <memory>
#include <string>
#include <vector>

#include "buildings/MapRawData.h"
#include "scenes/SceneLoaderBase.h"

namespace Ostra {

struct SceneLoad;

// Loads a scene, then a map with its buildings, and then runs additional steps.
class MapRawDataSceneLoader : public KvLib::SceneLoaderBase {
public:
  struct Map {
    std::string sceneName, mapName, wallTextureName, mapGridInfoName;
    std::shared_ptr<MapRawData> contents;
  };
  static Map OfCity();  // returns the map of the city in PlayerInfo

  explicit MapRawDataSceneLoader(Map map) : map_(std::move(map)) {}

  Event<> OnMapFinished;  // the map and its buildings are loaded
  // Adds a step that runs after the map is loaded. All steps start together. Each step must call ExtraLoadDone at its
  // end.
  void AddExtraLoad(Callback<> step) { extraLoad_.push_back(std::move(step)); }
  void ExtraLoadDone() { ++extraLoadDone_; }
  void ExtraLoadProgress(float progress);  // progress of the longest step, 0 to 1

protected:
  void start() override;
  void work() override;

private:
  void loadMap();
  void handleMapFinished();

  Map map_;
  std::shared_ptr<const SceneLoad> scene_;
  std::vector<Callback<>> extraLoad_;
  size_t extraLoadDone_ = 0;
  bool isMapFinished_ = false;
};

}  // namespace Ostra
