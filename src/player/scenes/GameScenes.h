#pragma once

#include "scenes/GameSceneBase.h"

namespace Ostra {

// Names of engine scenes. Only GameStart, Login and GameMap exist, as templates in content/resources/Scenes/. The names
// of the other templates there aren't in this list.
namespace OstraSceneNames {
inline constexpr const char *GameStart = "GameStart", *Login = "Login", *InternalScene = "InternalScene",
                            *ClanScene = "ClanScene", *GameMap = "GameMap", *WorldMap = "WorldMap",
                            *DemoBuildScene_explore = "DemoBuildScene_explore",
                            *Map1GridEditScene = "Map1GridEditScene", *PveScene_jjc = "PveScene_jjc";
}  // namespace OstraSceneNames

// The start scene, which comes before the login. The client returns to it to load everything again.
class GameStartScene : public KvLib::GameSceneBase {
public:
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::GameStartScene; }

protected:
  void init(const Value&) override {
    sceneLoader = std::make_shared<KvLib::NormalSceneLoader>(OstraSceneNames::GameStart);
  }
};

// Shows a scene of the engine without any behaviour of the game.
class PlainEngineScene : public KvLib::GameSceneBase {
public:
  explicit PlainEngineScene(std::string sceneName) : sceneName_(std::move(sceneName)) {}
  KvLib::GameSceneType SceneType() const override { return KvLib::GameSceneType::LoginScene; }

protected:
  void init(const Value&) override { sceneLoader = std::make_shared<KvLib::NormalSceneLoader>(sceneName_); }

private:
  std::string sceneName_;
};

}  // namespace Ostra
