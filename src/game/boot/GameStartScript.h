#pragma once

#include "objects/Component.h"

namespace Ostra {

// Leads from the start scene to the first scene of the game. It runs at launch, and after a logout that reloads
// everything.
class GameStartScript : public Component {
public:
  void onCreated() override;
  void onStart() override;

private:
  struct Step;
  static const Step kSteps[];

  void runFrom(size_t step);
};

}  // namespace Ostra
