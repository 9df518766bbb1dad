#pragma once

#include <memory>
#include <string>

#include "core/Hook.h"
#include "values/Callback.h"
#include "world/Global.h"

namespace Ostra {

namespace KvLib {
class IGameSceneBase;
}

// What starting, switching scenes and logging out ask of the rest of the game. Read it as
// sceneHooks().firstScene().
struct SceneHooks {
  using Scene = std::shared_ptr<KvLib::IGameSceneBase>;

  Hook<Scene()> firstScene{"the scene after start-up and logout"};
  Hook<Scene()> cityScene{"the scene of the city that is held"};
  // Of a scene that is loaded and still covered: where its opening shot begins, if it has one.
  Hook<void(bool hasShot)> placeCamera{"the camera's first place"};
  // False when there is none; else it calls back at its end.
  Hook<bool(Callback<> onFinished)> openingShot{"the camera's opening shot"};

  Hook<bool()> isIndoors{"whether a room is shown"};  // which the hour leaves alone

  // Signs the account out, then calls GameHelper::GanmeLogoutAndReloadLoginScene with the same flag.
  Hook<void(bool isReturnGameStartScenen)> channelLogout{"the publisher's logout"};
};

inline SceneHooks& sceneHooks() { return service<SceneHooks>(); }

}  // namespace Ostra
