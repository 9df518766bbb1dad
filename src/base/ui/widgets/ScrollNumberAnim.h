#pragma once

#include <functional>

#include "canvas/Text.h"
#include "reflection/Type.h"

namespace Ostra {

// Animates the number in the text on its object.
class ScrollNumberAnim : public Component {
public:
  float CurNumber = 0, EndNumber = 0;
  float SubNumber = 0;        // difference between the start and the end, multiplied by NumberDecimal
  float PlayTime = 1;         // approximate duration in seconds; small differences take less time
  int32_t NumberDecimal = 1;  // the shown number changes in steps of 1 / NumberDecimal
  std::string StrExt, StrStart;                   // texts after and before the number
  std::function<std::string(float)> NumberModFn;  // formats the number; empty: only the integer part
  Callback<> PlayEnd;
  Callback<float> StepFunc;  // receives the number each frame
  bool IsUpdateText = false;
  bool IsEndDestory = true;  // true: removes itself at the end; false: stays and calls PlayEnd each frame
  bool IsStart = false;

  void Begin(float startNumber, float endNumber, float time, std::string strExt, Callback<> playEnd,
      Callback<float> stepFunc, bool isUpdateText);
  void StartPlay(float endNumber, float time);  // continues from the current number

  void onFrame() override;
};

// Animates a number and also shows the difference to the previous number.
class ScrollNumberChangeAnim : public ScrollNumberAnim {
public:
  Ref<Text> Text_Change;  // a UTweenAlpha on the same object fades it out

  void StartPlayAnim(float endNumber, float time) { play(endNumber, time, &ScrollNumberChangeAnim::SetCurNumber); }
  void StartPlayAnimPercent(float endNumber, float time) {
    play(endNumber, time, &ScrollNumberChangeAnim::SetCurNumPercent);
  }
  // These functions set the number without an animation.
  void SetCurNumber(float value);
  void SetCurNumPercent(float value);

  void ShowChange();
  void ChangeEnd();

private:
  void play(float endNumber, float time, void (ScrollNumberChangeAnim::*setAtOnce)(float));
  void set(float value, const std::string& shown);
};

}  // namespace Ostra
