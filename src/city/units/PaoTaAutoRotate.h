#pragma once

#include "units/UnitPart.h"

namespace Ostra {

// The gun on a tower. While there is nothing to shoot at, it rests, and looks around now and then.
class PaoTaAutoRotate : public SmoothPart {
public:
  // What its barrel does: nothing, points at its target, or throws in an arc, the flatter the farther.
  enum class RotateType : int32_t { none, horizon, parabola };

  Ref<Object> RotatePaoTa;  // what turns
  Ref<Object> Barrel;       // what tilts on it; its Animation shows a shot
  RotateType rotateType = RotateType::none;
  float upRoate = 0, downRoate = 0;  // how far it tilts: degrees below where it points at rest
  float rTime = 1.2f;                // seconds that it takes to look somewhere

  struct Angles {  // in degrees, from where it points at rest
    float turn = 0, tilt = 0;
  };
  Angles AngleTo(vec3 position, float distance) const;  // as a share of how far it shoots
  void Aim(Angles angles);                              // quickly, and it stays there for a while
  bool IsAiming() const { return isAiming_ && !isThere_ && time_ < length_; }
  void Fire();

  void onUpdate() override;
  void show(float sinceStep) override;

private:
  void turnTo(Angles angles, float seconds);
  Angles at(float time) const;

  Angles from_, to_;
  float time_ = 0, length_ = 0;  // of this turn or rest, in seconds
  bool isAiming_ = false;
  bool isThere_ = false;  // it pointed about there before
  float aim_ = 0;         // where it turned: looks around are chance, and no battle may depend on them
};

}  // namespace Ostra
