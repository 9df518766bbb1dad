#pragma once

#include "objects/Component.h"

namespace Ostra {

// In the start scene: brings the client from there to its first scene, at launch and after a logout that loads
// everything anew.
class GameStartScript : public Component {
public:
  void onCreated() override;
  void onStart() override;

private:
  struct Step;
  static const Step kWay[];

  void go(size_t step);
};

}  // namespace Ostra
