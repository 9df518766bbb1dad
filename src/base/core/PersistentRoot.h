#pragma once

#include "objects/Component.h"
#include "world/Event.h"

namespace Ostra {

// The object that lives as long as the game. It holds components and routines that must survive scene changes. The game
// creates it at start-up. If it is needed earlier, the first call of Instance() creates it.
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
