#pragma once

#include "objects/Component.h"
#include "world/Event.h"

namespace Ostra {

// The object that lives as long as the game. Components that must survive scene changes belong to it. The start scene
// contains it; if it is needed earlier, it is created.
class GameObject_DonotDestroyOnLoadScript : public Component {
public:
  static GameObject_DonotDestroyOnLoadScript& Instance();

  Event<bool> OnFocus;
  Event<> OnExit;  // raised when the game ends; all services still exist

  void onCreated() override;
  void onFrame() override;
  void onFocus(bool focused) override;
  void onDestroyed() override;

private:
  bool isBackHeld_ = false;
};

}  // namespace Ostra
