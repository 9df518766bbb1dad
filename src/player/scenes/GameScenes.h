#pragma once

#include "scenes/GameSceneBase.h"

namespace Ostra {

// The scenes of the engine, by the names of their templates in "Scenes/".
namespace OstraSceneNames {
inline constexpr const char *GameStart = "GameStart", *Login = "Login", *InternalScene = "InternalScene",
                            *ClanScene = "ClanScene", *GameMap = "GameMap", *WorldMap = "WorldMap",
                            *DemoBuildScene_explore = "DemoBuildScene_explore",
                            *Map1GridEditScene = "Map1GridEditScene", *PveScene_jjc = "PveScene_jjc";
}  // namespace OstraSceneNames

// Where the client begins, and where it returns to in order to load everything anew.
class GameStartScene : public KvLib::GameSceneBase {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::GameStartScene; }

protected:
  void init(const Value&) override {
    sceneLoader = std::make_shared<KvLib::NormalSceneLoader>(OstraSceneNames::GameStart);
  }
};

// A scene of the engine to look at, in place of the login.
class ViewScene : public KvLib::GameSceneBase {
public:
  explicit ViewScene(std::string sceneName) : sceneName_(std::move(sceneName)) {}
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::LoginScene; }

protected:
  void init(const Value&) override { sceneLoader = std::make_shared<KvLib::NormalSceneLoader>(sceneName_); }

private:
  std::string sceneName_;
};

}  // namespace Ostra
