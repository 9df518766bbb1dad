#pragma once

#include <cmath>

namespace Ostra::GameBattle {

// The height of a fighter during a jump or a knockback. It rises from `from` to `top`, then falls to `to`. The flight
// takes `seconds` in total.
class JumpArc {
public:
  JumpArc(float from, float top, float to, float seconds)
      : top_(top), topTime_(CaculateT1(seconds, top - to, top - from)), g_(CaculateG(topTime_, top - from)) {}

  float heightAt(float time) const {
    const float left = topTime_ - time;
    return top_ - 0.5f * g_ * left * left;
  }
  bool isRising(float time) const { return time < topTime_; }

  // CaculateT1 returns the seconds from the start to the top, for a flight that rises by lH and then falls by maxH.
  // CaculateG returns the gravity for this rise.
  static float CaculateT1(float seconds, float maxH, float lH) { return seconds / (std::sqrt(maxH / lH) + 1); }
  static float CaculateG(float t1, float lH) { return 2 * lH / (t1 * t1); }

private:
  float top_, topTime_, g_;
};

}  // namespace Ostra::GameBattle
