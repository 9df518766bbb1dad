#pragma once

#include "units/UnitPart.h"

namespace Ostra {

// The gun on a tower. While there is nothing to shoot at, it rests, and looks around now and then.
class PaoTaAutoRotate : public UnitPart {
public:
  Ref<Object> RotatePaoTa;  // what turns
  float rTime = 1.2f;       // seconds that a turn takes

  void onUpdate() override;
  void show(float sinceStep) override;

private:
  float from_ = 0, to_ = 0;      // degrees, from where it points at rest
  float time_ = 0, length_ = 0;  // of this turn or rest, in seconds
};

}  // namespace Ostra
