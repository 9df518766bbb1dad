#pragma once

#include "units/UnitPart.h"

namespace Ostra {

class Random;

// The turning gun on a tower. Without a target it rests, and sometimes turns to look around.
class PaoTaAutoRotate : public InterpolatedUnitPart {
public:
  // Movement of the barrel. none: the barrel doesn't tilt. horizon: the barrel points at the target. parabola: the gun
  // throws in an arc, which is flatter for distant targets.
  enum class RotateType : int32_t { none, horizon, parabola };

  Ref<Object> RotatePaoTa;  // the part that turns
  Ref<Object> Barrel;       // the part that tilts; its Animation plays a shot
  RotateType rotateType = RotateType::none;
  // Smallest and largest tilt of the barrel in degrees; 0: position at rest; above 0: downwards.
  float upRoate = 0, downRoate = 0;
  float rTime = 0.1f;  // seconds that the gun needs to turn to another direction
  // True: looks around by itself when it has no target. False: only LookAround() starts this.
  bool looksAround = true;

  struct TurnAndTilt {  // in degrees, from the position at rest
    float turn = 0, tilt = 0;
  };
  // `distance`: 0: the target is at the minimum attack range; 1: it is at the maximum. Only guns of type `parabola` use
  // it.
  TurnAndTilt AngleTo(vec3 position, float distance) const;
  void Aim(TurnAndTilt angles);  // turns the gun quickly; then the gun keeps this direction for a while
  void LookAround(Random& random);  // rests for a moment, or turns to another direction
  // True: the gun is still turning to a target, or busy with LookAround(). A small correction of the direction doesn't
  // count.
  bool IsTurning() const { return time_ < turnSeconds_ && (isAiming_ ? !isSameDirection_ : !looksAround); }
  void Fire();

  void onUpdate() override;
  void show(float sinceStep) override;

private:
  void turnTo(TurnAndTilt angles, float seconds);
  TurnAndTilt at(float time) const;

  TurnAndTilt from_, to_;
  float time_ = 0, turnSeconds_ = 0;  // seconds since the start of the current turn; duration of this turn in seconds
  float lastStep_ = 0;                // length of the last update in seconds
  bool isAiming_ = false;
  bool isSameDirection_ = false;  // the last Aim() came soon after another one, in about the same direction
  // Direction of the last target, in degrees. Looking around is random and must not affect a battle, so it doesn't
  // change this value.
  float lastDirection_ = 0;
};

}  // namespace Ostra
