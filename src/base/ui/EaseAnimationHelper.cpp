#include "ui/EaseAnimationHelper.h"

#include <algorithm>
#include <cmath>

#include "reflection/Type.h"

// Keep the order of operations, so that scripts get identical 32-bit results on all platforms.
namespace Ostra {

namespace {

constexpr float kPi = 3.1415927f, kHalfPi = 1.5707964f, kTwoPi = 6.2831855f;
constexpr float kPeriod = 0.3f, kShift = 0.075f;  // parameters of the elastic functions

float power2(float exponent) { return std::pow(2.0f, exponent); }
float swing(float time) { return std::sin((time - kShift) * kTwoPi / kPeriod); }

}  // namespace

float EaseAnimationHelper::linear(float start, float end, float value) {
  return start + (end - start) * std::clamp(value, 0.0f, 1.0f);
}

float EaseAnimationHelper::clerp(float start, float end, float value) {
  const float way = end - start;
  if (way < -180) return start + (360 - start + end) * value;
  if (way > 180) return start - (360 - end + start) * value;
  return start + way * value;
}

float EaseAnimationHelper::spring(float start, float end, float value) {
  const float t = std::clamp(value, 0.0f, 1.0f);
  const float part = (std::sin(t * kPi * (0.2f + 2.5f * t * t * t)) * std::pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t));
  return start + (end - start) * part;
}

float EaseAnimationHelper::punch(float amplitude, float value) {
  if (value == 0 || value == 1) return 0;
  return amplitude * power2(-10 * value) * std::sin(value * kTwoPi / kPeriod);
}

float EaseAnimationHelper::easeInQuad(float start, float end, float value) {
  return start + (end - start) * value * value;
}

float EaseAnimationHelper::easeOutQuad(float start, float end, float value) {
  return start - (end - start) * value * (value - 2);
}

float EaseAnimationHelper::easeInOutQuad(float start, float end, float value) {
  const float way = end - start, w = 2 * value, u = w - 1;
  if (w < 1) return start + way * 0.5f * w * w;
  return start + way * -0.5f * (u * (u - 2) - 1);
}

float EaseAnimationHelper::easeInCubic(float start, float end, float value) {
  return start + (end - start) * value * value * value;
}

float EaseAnimationHelper::easeOutCubic(float start, float end, float value) {
  const float u = value - 1;
  return start + (end - start) * (u * u * u + 1);
}

float EaseAnimationHelper::easeInOutCubic(float start, float end, float value) {
  const float way = end - start, w = 2 * value, u = w - 2;
  if (w < 1) return start + way * 0.5f * w * w * w;
  return start + way * 0.5f * (u * u * u + 2);
}

float EaseAnimationHelper::easeInQuart(float start, float end, float value) {
  return start + (end - start) * value * value * value * value;
}

float EaseAnimationHelper::easeOutQuart(float start, float end, float value) {
  const float u = value - 1;
  return start - (end - start) * (u * u * u * u - 1);
}

float EaseAnimationHelper::easeInOutQuart(float start, float end, float value) {
  const float way = end - start, w = 2 * value, u = w - 2;
  if (w < 1) return start + way * 0.5f * w * w * w * w;
  return start + way * -0.5f * (u * u * u * u - 2);
}

float EaseAnimationHelper::easeInQuint(float start, float end, float value) {
  return start + (end - start) * value * value * value * value * value;
}

float EaseAnimationHelper::easeOutQuint(float start, float end, float value) {
  const float u = value - 1;
  return start + (end - start) * (u * u * u * u * u + 1);
}

float EaseAnimationHelper::easeInOutQuint(float start, float end, float value) {
  const float way = end - start, w = 2 * value, u = w - 2;
  if (w < 1) return start + way * 0.5f * w * w * w * w * w;
  return start + way * 0.5f * (u * u * u * u * u + 2);
}

float EaseAnimationHelper::easeInSine(float start, float end, float value) {
  const float way = end - start;
  return start + (way - way * std::cos(value * kHalfPi));
}

float EaseAnimationHelper::easeOutSine(float start, float end, float value) {
  return start + (end - start) * std::sin(value * kHalfPi);
}

float EaseAnimationHelper::easeInOutSine(float start, float end, float value) {
  return start + (end - start) * -0.5f * (std::cos(value * kPi) - 1);
}

float EaseAnimationHelper::easeInExpo(float start, float end, float value) {
  return start + (end - start) * power2(10 * (value - 1));
}

float EaseAnimationHelper::easeOutExpo(float start, float end, float value) {
  return start + (end - start) * (1 - power2(-10 * value));
}

float EaseAnimationHelper::easeInOutExpo(float start, float end, float value) {
  const float way = end - start, w = 2 * value;
  if (w < 1) return start + way * 0.5f * power2(10 * (w - 1));
  return start + way * 0.5f * (2 - power2(-10 * (w - 1)));
}

float EaseAnimationHelper::easeInCirc(float start, float end, float value) {
  return start - (end - start) * (std::sqrt(1 - value * value) - 1);
}

float EaseAnimationHelper::easeOutCirc(float start, float end, float value) {
  const float u = value - 1;
  return start + (end - start) * std::sqrt(1 - u * u);
}

float EaseAnimationHelper::easeInOutCirc(float start, float end, float value) {
  const float way = end - start, w = 2 * value, u = w - 2;
  if (w < 1) return start + way * -0.5f * (std::sqrt(1 - w * w) - 1);
  return start + way * 0.5f * (std::sqrt(1 - u * u) + 1);
}

float EaseAnimationHelper::easeInBounce(float start, float end, float value) {
  const float way = end - start;
  return start + (way - easeOutBounce(0, way, 1 - value));
}

// The bounce consists of four arcs of the same parabola.
float EaseAnimationHelper::easeOutBounce(float start, float end, float value) {
  const auto arc = [value](float middle, float height) {
    const float u = value - middle;
    return 7.5625f * u * u + height;
  };
  const float way = end - start;
  if (value < 0.36363637f) return start + way * arc(0, 0);
  if (value < 0.72727275f) return start + way * arc(0.54545456f, 0.75f);
  if (double{value} < 0.9090909090909091) return start + way * arc(0.8181818f, 0.9375f);
  return start + way * arc(0.95454544f, 0.984375f);
}

float EaseAnimationHelper::easeInOutBounce(float start, float end, float value) {
  const float way = end - start;
  if (value < 0.5f) return start + 0.5f * (way - easeOutBounce(0, way, 1 - 2 * value));
  return start + (0.5f * way + 0.5f * easeOutBounce(0, way, 2 * value - 1));
}

float EaseAnimationHelper::easeInBack(float start, float end, float value) {
  return start + (end - start) * value * value * (2.70158f * value - 1.70158f);
}

float EaseAnimationHelper::easeOutBack(float start, float end, float value) {
  const float u = value - 1;
  return start + (end - start) * (u * u * (2.70158f * u + 1.70158f) + 1);
}

float EaseAnimationHelper::easeInOutBack(float start, float end, float value) {
  constexpr float kOvershoot = 2.594909429550171f, kNext = 3.594909429550171f;
  const float way = end - start, w = 2 * value, u = w - 2;
  if (w < 1) return start + way * 0.5f * (w * w * (kNext * w - kOvershoot));
  return start + way * 0.5f * (u * u * (kNext * u + kOvershoot) + 2);
}

float EaseAnimationHelper::easeInElastic(float start, float end, float value) {
  const float way = end - start, u = value - 1;
  if (value == 0) return start;
  if (value == 1) return way + start;
  return start - way * power2(10 * u) * swing(u);
}

float EaseAnimationHelper::easeOutElastic(float start, float end, float value) {
  const float way = end - start;
  if (value == 0) return start;
  if (value == 1) return way + start;
  return way + way * power2(-10 * value) * swing(value) + start;
}

float EaseAnimationHelper::easeInOutElastic(float start, float end, float value) {
  const float way = end - start, w = 2 * value - 1;
  if (value == 0) return start;
  if (2 * value == 2) return way + start;
  if (2 * value < 1) return start + way * power2(10 * w) * swing(w) * -0.5f;
  return way + way * power2(-10 * w) * swing(w) * 0.5f + start;
}

const MemberTable<EaseAnimationHelper> kEaseAnimationHelper =
    Members<&EaseAnimationHelper::linear, &EaseAnimationHelper::clerp, &EaseAnimationHelper::spring,
        &EaseAnimationHelper::punch, &EaseAnimationHelper::easeInQuad, &EaseAnimationHelper::easeOutQuad,
        &EaseAnimationHelper::easeInOutQuad, &EaseAnimationHelper::easeInCubic, &EaseAnimationHelper::easeOutCubic,
        &EaseAnimationHelper::easeInOutCubic, &EaseAnimationHelper::easeInQuart, &EaseAnimationHelper::easeOutQuart,
        &EaseAnimationHelper::easeInOutQuart, &EaseAnimationHelper::easeInQuint, &EaseAnimationHelper::easeOutQuint,
        &EaseAnimationHelper::easeInOutQuint, &EaseAnimationHelper::easeInSine, &EaseAnimationHelper::easeOutSine,
        &EaseAnimationHelper::easeInOutSine, &EaseAnimationHelper::easeInExpo, &EaseAnimationHelper::easeOutExpo,
        &EaseAnimationHelper::easeInOutExpo, &EaseAnimationHelper::easeInCirc, &EaseAnimationHelper::easeOutCirc,
        &EaseAnimationHelper::easeInOutCirc, &EaseAnimationHelper::easeInBounce, &EaseAnimationHelper::easeOutBounce,
        &EaseAnimationHelper::easeInOutBounce, &EaseAnimationHelper::easeInBack, &EaseAnimationHelper::easeOutBack,
        &EaseAnimationHelper::easeInOutBack, &EaseAnimationHelper::easeInElastic, &EaseAnimationHelper::easeOutElastic,
        &EaseAnimationHelper::easeInOutElastic>{};

}  // namespace Ostra
