#pragma once

#include <functional>

#include "canvas/Text.h"
#include "values/Type.h"

namespace Ostra {

// Counts the number of the text on its object towards another one.
class ScrollNumberAnim : public Component {
public:
  float CurNumber = 0, EndNumber = 0;
  float SubNumber = 0;                            // from the one to the other, in steps
  float PlayTime = 1;                             // seconds
  int32_t NumberDecimal = 1;                      // steps in one: it counts at least one of them a frame
  std::string StrExt, StrStart;                   // after and before the number
  std::function<std::string(float)> NumberModFn;  // how the number is written; none: its whole part
  Callback<> PlayEnd;
  Callback<float> StepFunc;  // hears the number each frame
  bool IsUpdateText = false;
  bool IsEndDestory = true;  // goes when it has arrived; else it stays there, and tells so each frame
  bool IsStart = false;

  void Begin(float startNumber, float endNumber, float time, std::string strExt, Callback<> playEnd,
      Callback<float> stepFunc, bool isUpdateText);
  void StartPlay(float endNumber, float time);  // on from the present number

  void onFrame() override;
};

// Also shows by how much the number changes.
class ScrollNumberChangeAnim : public ScrollNumberAnim {
public:
  Ref<Text> Text_Change;  // a UTweenAlpha beside it lets it fade

  void StartPlayAnim(float endNumber, float time) { play(endNumber, time, &ScrollNumberChangeAnim::SetCurNumber); }
  void StartPlayAnimPercent(float endNumber, float time) {
    play(endNumber, time, &ScrollNumberChangeAnim::SetCurNumPercent);
  }
  // At once.
  void SetCurNumber(float value);
  void SetCurNumPercent(float value);

  void ShowChange();
  void ChangeEnd();

private:
  void play(float endNumber, float time, void (ScrollNumberChangeAnim::*setAtOnce)(float));
  void set(float value, const std::string& shown);
};

}  // namespace Ostra
