#pragma once

#include <cmath>

namespace Ostra::GameBattle {

// How what is thrown rises and falls: from `from` over `top` down to `to` in so many seconds.
class Arc {
public:
  Arc(float from, float top, float to, float seconds)
      : top_(top), topTime_(CaculateT1(seconds, top - to, top - from)), g_(CaculateG(topTime_, top - from)) {}

  float heightAt(float time) const {
    const float left = topTime_ - time;
    return top_ - 0.5f * g_ * left * left;
  }
  bool isRising(float time) const { return time < topTime_; }

  // When it is at the top, if it rises by lH and then falls by maxH; and the gravity that makes it so.
  static float CaculateT1(float seconds, float maxH, float lH) { return seconds / (std::sqrt(maxH / lH) + 1); }
  static float CaculateG(float t1, float lH) { return 2 * lH / (t1 * t1); }

private:
  float top_, topTime_, g_;
};

}  // namespace Ostra::GameBattle
