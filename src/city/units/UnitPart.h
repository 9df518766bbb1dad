#pragma once

#include "objects/Component.h"

namespace Ostra {

// A component that does one thing for a unit, such as walking. The unit calls its parts in the order in which they were
// added.
class UnitPart : public Component {
public:
  virtual void onUpdate() = 0;  // called in each fixed step; in a battle, in each battle step
  virtual void StartAI(bool isStart) {}
  virtual void ResetPath() {}
};

// A part that changes in steps and is displayed smoothly between them.
class InterpolatedUnitPart : public UnitPart {
public:
  // Called in each frame; `sinceStep` 0: state before the last step, 1: current state.
  virtual void show(float sinceStep) = 0;
};

}  // namespace Ostra
