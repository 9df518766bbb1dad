#pragma once

#include "animation/Animation.h"
#include "world/Event.h"

namespace Ostra {

// Shows the logos of the start scene one after the other. The login doesn't wait for them. So far, the start scene
// (GameStart.template.json) has no logos.
class GameStartLogoScript : public Component {
public:
  std::vector<Ref<Animation>> ShowAnimations;

  void Show(const Callback<>& onShowFinished);

private:
  Routine show(Callback<> onShowFinished);
};

}  // namespace Ostra
