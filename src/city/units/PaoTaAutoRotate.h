#pragma once

#include "units/UnitPart.h"

namespace Ostra {

// The gun on a tower. While there is nothing to shoot at, it rests, and looks around now and then.
class PaoTaAutoRotate : public UnitPart {
public:
  Ref<Object> RotatePaoTa;  // what turns
  float rTime = 1.2f;       // seconds that it takes to look somewhere

  float AngleTo(vec3 position) const;  // in degrees, from where it points at rest
  void Aim(float angle);               // quickly, and it stays there for a while
  bool IsAiming() const { return isAiming_ && !isThere_ && time_ < length_; }

  void onUpdate() override;
  void show(float sinceStep) override;

private:
  void turnTo(float angle, float seconds);

  float from_ = 0, to_ = 0;      // degrees
  float time_ = 0, length_ = 0;  // of this turn or rest, in seconds
  bool isAiming_ = false;
  bool isThere_ = false;  // it pointed about there before
  float aim_ = 0;         // where: looks around are chance, and no battle may depend on them
};

}  // namespace Ostra
