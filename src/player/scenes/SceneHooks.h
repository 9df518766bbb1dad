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

// Functions that higher libraries implement for the start-up, the scene switches and the logout. Example:
// sceneHooks().firstScene().
struct SceneHooks {
  using Scene = std::shared_ptr<KvLib::IGameSceneBase>;

  Hook<Scene()> firstScene{"the scene after start-up and logout"};
  Hook<Scene()> cityScene{"creating the scene of the loaded city"};
  // Sets the camera's first position in a scene that is loaded but still covered. If `hasShot` is true, the opening
  // shot begins at this position.
  Hook<void(bool hasShot)> placeCamera{"placing the camera in a new scene"};
  // Starts the opening shot, and calls `onFinished` at its end. Returns false if there is no camera for it;
  // `onFinished` is then not called.
  Hook<bool(Callback<> onFinished)> openingShot{"the camera's opening shot"};

  Hook<bool()> isIndoors{"whether a room is shown"};  // true: the light doesn't depend on the time of day

  // Calls GameHelper::GanmeLogoutAndReloadLoginScene with the same flag. If the player is signed in with the
  // publisher's SDK, signs them out first, and then always loads the login scene.
  Hook<void(bool isReturnGameStartScenen)> channelLogout{"the publisher's logout"};
};

inline SceneHooks& sceneHooks() { return service<SceneHooks>(); }

}  // namespace Ostra
