#pragma once

#include "objects/Component.h"

namespace Ostra {

class Collider;

// An interface for components. It is called once when a collider of the component's object starts touching another
// collider. One of the two colliders must be a trigger, and one must belong to a MovingColliderMarker. Colliders of the
// same MovingColliderMarker are ignored.
class TriggerVolumeListener {
public:
  virtual void onTriggerEntered(Collider& other) = 0;

protected:
  ~TriggerVolumeListener() = default;
};

// Marks the colliders of its object and below as moving. Two colliders that don't move are never tested for contact.
class MovingColliderMarker final : public Component {
public:
  void onEnabled() override;
  void onDisabled() override;
};

}  // namespace Ostra
