#pragma once

namespace Ostra {

// Easing functions between two numbers, for scripts. `value` is the progress, normally 0 to 1. Only linear() and
// spring() limit it to this range.
class EaseAnimationHelper {
public:
  static float linear(float start, float end, float value);
  static float clerp(float start, float end, float value);  // turns an angle in degrees in the shorter direction
  static float spring(float start, float end, float value);
  static float punch(float amplitude, float value);  // oscillates around 0 and fades out

  static float easeInQuad(float start, float end, float value);
  static float easeOutQuad(float start, float end, float value);
  static float easeInOutQuad(float start, float end, float value);
  static float easeInCubic(float start, float end, float value);
  static float easeOutCubic(float start, float end, float value);
  static float easeInOutCubic(float start, float end, float value);
  static float easeInQuart(float start, float end, float value);
  static float easeOutQuart(float start, float end, float value);
  static float easeInOutQuart(float start, float end, float value);
  static float easeInQuint(float start, float end, float value);
  static float easeOutQuint(float start, float end, float value);
  static float easeInOutQuint(float start, float end, float value);
  static float easeInSine(float start, float end, float value);
  static float easeOutSine(float start, float end, float value);
  static float easeInOutSine(float start, float end, float value);
  static float easeInExpo(float start, float end, float value);
  static float easeOutExpo(float start, float end, float value);
  static float easeInOutExpo(float start, float end, float value);
  static float easeInCirc(float start, float end, float value);
  static float easeOutCirc(float start, float end, float value);
  static float easeInOutCirc(float start, float end, float value);
  static float easeInBounce(float start, float end, float value);
  static float easeOutBounce(float start, float end, float value);
  static float easeInOutBounce(float start, float end, float value);
  static float easeInBack(float start, float end, float value);
  static float easeOutBack(float start, float end, float value);
  static float easeInOutBack(float start, float end, float value);
  static float easeInElastic(float start, float end, float value);
  static float easeOutElastic(float start, float end, float value);
  static float easeInOutElastic(float start, float end, float value);
};

}  // namespace Ostra
