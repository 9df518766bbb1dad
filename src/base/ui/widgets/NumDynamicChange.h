#pragma once

#include "canvas/CanvasGroup.h"
#include "canvas/Image.h"
#include "canvas/Text.h"
#include "canvas/Track.h"
#include "ui/UTweener.h"

namespace Ostra {

// Watches something that shows a number: when that changes, it counts there in steps instead of jumping. What changes
// in the first two seconds is taken as it is, and what changes during a count is counted after it.
class DynamicChange : public Component {
public:
  enum class NumDynamic : int32_t { CanPlay, Prepare, Playing };

  float changeSeconds = 1;
  int32_t changeTimes = 15;

  DynamicChange() = default;
  DynamicChange(const DynamicChange&) = delete;

  NumDynamic curState() const { return curState_; }
  void onEnabled() override;
  void onFrame() override;

protected:
  virtual bool isChanged() const = 0;  // it differs from what was settled last
  virtual bool beginCount() = 0;       // false: it can't be counted
  virtual void showStep(int32_t step) = 0;
  virtual void settle() = 0;  // takes what there is now
  virtual void endCount() = 0;

private:
  static const Described<DynamicChange> kMembers;
  void changeStep();

  NumDynamic curState_ = NumDynamic::Prepare;
  int32_t curChangeTimes_ = 0;
};

// For a text: a copy of it counts while it is hidden itself, and an icon bounces.
class NumDynamicChange : public DynamicChange {
public:
  Ref<Text> Text_TextNum;  // none: that of its own object
  Ref<Image> Image_Icon;
  bool IsToM = false;  // counts in millions: 12.3M

  void onStart() override;

protected:
  bool isChanged() const override;
  bool beginCount() override;
  void showStep(int32_t step) override;
  void settle() override;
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

// For a bar: an image that is filled, or a slider.
class SliderDynamicChange : public DynamicChange {
public:
  Ref<Image> Image_Bar;
  Ref<Slider> Slider_Bar;
  Ref<Image> Image_Full;      // shown while the bar is full
  Ref<CanvasGroup> HideUnit;  // hidden while it counts
  bool JustRise = false;      // a smaller value is reached by way of the full bar

  float curProgress() const;
  void setCurProgress(float progress);

protected:
  bool isChanged() const override { return (Image_Bar || Slider_Bar) && curProgress() != curNum; }
  bool beginCount() override;
  void showStep(int32_t step) override;
  void settle() override { curNum = curProgress(); }
  void endCount() override;

private:
  float curNum = 0, goalNum = 0;
  float changeNum = 0;
};

}  // namespace Ostra
