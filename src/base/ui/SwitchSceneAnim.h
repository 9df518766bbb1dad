#pragma once

#include "canvas/Canvas.h"
#include "core/Progress.h"

namespace Ostra::SwitchSceneAnim {

// The name is also that of the animation's template.
enum class SwitchSceneAnimType : int32_t { None, SwitchSceneAnim_Clouds, SwitchSceneAnim_UseHeros };

struct SwitchSceneAnimData {
  SwitchSceneAnimType AnimType = SwitchSceneAnimType::None;
  Value Param;          // for the animation
  Callback<> OnStart;   // the screen is covered
  Callback<> OnEnd;     // it is free again
  bool IsFull = false;  // covers and uncovers by itself
};

// Beside Component: covers the screen while the scene behind it changes.
class ISwitchSceneAnim {
public:
  virtual ~ISwitchSceneAnim() = default;
  virtual void StartAnim(const Value& param, int32_t sortingOrder, Callback<> onStart) = 0;
  virtual void EndAnim(Callback<> onEnd) = 0;
  virtual void StartFullAnim(int32_t sortingOrder, Callback<> onStart, Callback<> onEnd) = 0;
  virtual void SetProgressItem(const std::shared_ptr<IProgressItemBase>& progressItem) = 0;
  virtual void Dispose() = 0;  // whatever it waits for, it calls back no more
};

// The layer in front of everything on which these animations play, one at a time.
class UIRoot_SwitchSceneScript : public Component {
public:
  enum class Status { None, Start, Run, End };  // covering, covered, uncovering

  Ref<Canvas> SwitchScene;
  Ref<Object> Image_Mask;

  UIRoot_SwitchSceneScript() = default;
  UIRoot_SwitchSceneScript(const UIRoot_SwitchSceneScript&) = delete;

  void StartAnim(const SwitchSceneAnimData& animData);  // one that runs already ends at once
  void EndAnim();
  void SetProgressItem(const std::shared_ptr<IProgressItemBase>& progressItem);
  void SetSwitchMaskHide();
  Status status() const { return status_; }

private:
  void play();
  void covered();
  void ended();

  SwitchSceneAnimData animData_;
  Status status_ = Status::None;
  uint64_t run_ = 0;  // counts animations: what was loaded for an earlier one comes too late
  Ref<Object> animGo_;
};

}  // namespace Ostra::SwitchSceneAnim
