#pragma once

#include "canvas/CanvasGroup.h"
#include "canvas/Image.h"
#include "canvas/SliderBase.h"
#include "canvas/Text.h"
#include "ui/UTweener.h"

namespace Ostra {

// Animates changes of a number by counting to the new value in steps. Changes in the first two seconds aren't animated.
// If a text changes during its animation, that change is animated afterwards.
class ValueChangeAnimation : public Component {
public:
  enum class NumDynamic : int32_t { CanPlay, Prepare, Playing };  // Prepare: until it has been active for two seconds

  float changeSeconds = 1;
  int32_t changeTimes = 15;

  ValueChangeAnimation() = default;
  ValueChangeAnimation(const ValueChangeAnimation&) = delete;

  NumDynamic curState() const { return curState_; }
  void onEnabled() override;
  void onFrame() override;

protected:
  virtual bool isChanged() const = 0;  // whether the value differs from the stored one
  virtual bool beginCount() = 0;       // returns false if the change can't be animated
  virtual void showStep(int32_t step) = 0;
  virtual void storeValue() = 0;  // stores the value from which the next change starts
  virtual void endCount() = 0;

private:
  static const MemberTable<ValueChangeAnimation> kMembers;
  void changeStep();

  NumDynamic curState_ = NumDynamic::Prepare;
  int32_t curChangeTimes_ = 0;
};

// Animates the number in a text. The text is hidden while a copy of it counts, and an icon bounces.
class NumDynamicChange : public ValueChangeAnimation {
public:
  Ref<Text> Text_TextNum;  // null: the text on its own object
  Ref<Image> Image_Icon;
  bool IsToM = false;  // true: while it counts, shows large numbers in millions, such as 12.3M

  void onStart() override;

protected:
  bool isChanged() const override;
  bool beginCount() override;
  void showStep(int32_t step) override;
  void storeValue() override;
  void endCount() override;

private:
  void copyText();
  void addIconScale();

  Ref<Text> Text_Self, Text_Clone;
  Ref<UTweenScale> IconScale;
  std::string curNum, goalNum;
  int32_t from_ = 0;
  float changeNum = 0;
};

// Animates a bar, which is a filled image or a slider.
class SliderDynamicChange : public ValueChangeAnimation {
public:
  Ref<Image> Image_Bar;
  Ref<Slider> Slider_Bar;
  Ref<Image> Image_Full;      // shown after an animation if the bar is full then; hidden during animations
  Ref<CanvasGroup> HideUnit;  // hidden during the animation
  bool JustRise = false;      // true: if the value decreases, the bar first fills up, then starts again from empty

  float curProgress() const;
  void setCurProgress(float progress);

protected:
  bool isChanged() const override { return (Image_Bar || Slider_Bar) && curProgress() != curNum; }
  bool beginCount() override;
  void showStep(int32_t step) override;
  void storeValue() override { curNum = curProgress(); }
  void endCount() override;

private:
  float curNum = 0, goalNum = 0;
  float changeNum = 0;
};

}  // namespace Ostra
