#pragma once

#include "objects/Component.h"
#include "values/Event.h"

namespace Ostra {

// The object that lives as long as the game: what outlives scenes runs here. The start scene brings one; who needs it
// earlier gets one made.
class GameObject_DonotDestroyOnLoadScript : public Component {
public:
  static GameObject_DonotDestroyOnLoadScript& Instance();

  Event<bool> OnFocus;
  Event<> OnExit;  // the game is ending; all services still live

  void onCreated() override;
  void onFrame() override;
  void onFocus(bool focused) override;
  void onDestroyed() override;

private:
  bool isBackHeld_ = false;
};

}  // namespace Ostra
