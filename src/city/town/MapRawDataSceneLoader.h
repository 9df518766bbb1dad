#pragma once

#include <memory>
#include <string>
#include <vector>

#include "buildings/MapRawData.h"
#include "scenes/SceneLoaderBase.h"

namespace Ostra {

struct SceneLoad;

// Loads a scene of the engine, then a map with what stands on it, then whatever else the scene wants.
class MapRawDataSceneLoader : public KvLib::SceneLoaderBase {
public:
  struct Map {
    std::string sceneName, mapName, wallTextureName, mapGridInfoName;
    std::shared_ptr<MapRawData> contents;
  };
  static Map OfCity();  // that is held

  explicit MapRawDataSceneLoader(Map map) : map_(std::move(map)) {}

  Event<> OnMapFinished;  // the map is there, and all on it
  // A further step. They begin together after the map, and each says by ExtraLoadDone() that it has ended.
  void AddExtraLoad(Callback<> step) { extraLoad_.push_back(std::move(step)); }
  void ExtraLoadDone() { ++extraLoadDone_; }
  void ExtraLoadProgress(float progress);  // of the one that takes longest, up to 1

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
