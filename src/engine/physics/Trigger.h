#pragma once

#include "objects/Component.h"

namespace Ostra {

class Collider;

// Beside Component: hears that a collider of its object and another one began to touch, once for each contact. One of
// the two is a trigger, and one belongs to a MovingBody.
class TriggerListener {
public:
  virtual void onTriggerEntered(Collider& other) = 0;

protected:
  ~TriggerListener() = default;
};

// Says that the colliders at and below its object move: what stands still never begins a contact with what stands
// still.
class MovingBody final : public Component {
public:
  void onEnabled() override;
  void onDisabled() override;
};

}  // namespace Ostra
