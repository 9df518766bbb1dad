#pragma once

#include "animation/Animation.h"
#include "animation/Animator.h"
#include "canvas/Image.h"
#include "canvas/Text.h"
#include "core/CoolTimeManager.h"
#include "ui/SwitchSceneAnim.h"

namespace Ostra::SwitchSceneAnim {

// Clouds cover the screen and move apart when the new scene is ready. Meanwhile, tips are shown.
class SwitchSceneAnim_CloudsScript : public Component, public ISwitchSceneAnim {
public:
  // The animations of closing, closed and opening clouds. Only one of them is active.
  Ref<Animator> YunAnimFadeIn, YunAnimIdle, YunAnimFadeOut;
  Ref<Object> Text_Loading;
  Ref<Text> Text_Tips;
  Ref<RawImage> RawImage_Review;
  bool IsReview = false;
  std::string playAnimName = "Loadingsmall02";
  float animZoom2 = 2;  // playback speed of the opening clouds; StartFullAnim() ignores it

  SwitchSceneAnim_CloudsScript() = default;
  SwitchSceneAnim_CloudsScript(const SwitchSceneAnim_CloudsScript&) = delete;

  void StartAnim(const Value& param, int32_t sortingOrder, Callback<> onStart) override;
  void EndAnim(Callback<> onEnd) override;  // the clouds stay closed for at least one second
  void StartFullAnim(int32_t sortingOrder, Callback<> onStart, Callback<> onEnd) override;
  void SetProgressItem(const std::shared_ptr<IProgressItemBase>&) override {}
  void Dispose() override;

private:
  void darkenCloudsAtNight();
  void covered();
  void coveredFully();
  void nextTip();
  void uncover();
  void over();

  using Step = void (SwitchSceneAnim_CloudsScript::*)();
  void then(float seconds, Step step);

  Callback<> onStart_, onEnd_;
  std::shared_ptr<CoolTimeInfo> coolTimeInfo_, waitSetTipCoolTime_;
  Ref<Animation> loadAnim_;
  float startTime_ = 0;
};

}  // namespace Ostra::SwitchSceneAnim
