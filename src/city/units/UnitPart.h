#pragma once

#include "objects/Component.h"

namespace Ostra {

// One thing that a unit does, beside its BaseObject. The unit calls them in the order in which they were added.
class UnitPart : public Component {
public:
  virtual void onUpdate() = 0;  // each step of the scene
  virtual void StartAI(bool isStart) {}
  virtual void ResetPath() {}
};

// One that goes on by a jerk each step, and is seen to move smoothly.
class SmoothPart : public UnitPart {
public:
  virtual void show(float sinceStep) = 0;  // each frame. 0: as it was before the last step, 1: as it is now
};

}  // namespace Ostra
