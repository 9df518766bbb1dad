#pragma once

#include "canvas/Canvas.h"
#include "core/Progress.h"

namespace Ostra::SwitchSceneAnim {

// Each name except None is also the name of the animation's template.
enum class SwitchSceneAnimType : int32_t { None, SwitchSceneAnim_Clouds, SwitchSceneAnim_UseHeros };

struct SwitchSceneAnimData {
  SwitchSceneAnimType AnimType = SwitchSceneAnimType::None;
  // The heroes that the animation shows, as a SwitchSceneAnim_UseHerosParam; empty: those of the attack lineup. The
  // animation with clouds ignores it.
  Value Param;
  Callback<> OnStart;  // called when the screen is covered
  Callback<> OnEnd;    // called when the animation has ended, also if another one replaces it
  // True: the screen is uncovered automatically, without a call of EndAnim. SwitchSceneAnim_UseHeros doesn't support
  // this.
  bool IsFull = false;
};

// An interface for components that cover the screen during a scene switch.
class ISwitchSceneAnim {
public:
  virtual ~ISwitchSceneAnim() = default;
  virtual void StartAnim(const Value& param, int32_t sortingOrder, Callback<> onStart) = 0;
  virtual void EndAnim(Callback<> onEnd) = 0;
  virtual void StartFullAnim(int32_t sortingOrder, Callback<> onStart, Callback<> onEnd) = 0;
  virtual void SetProgressItem(const std::shared_ptr<IProgressItemBase>& progressItem) = 0;
  virtual void Dispose() = 0;  // cancels all callbacks
};

// The front layer of the interface, which covers the screen during a scene switch. It plays one animation at a time.
class UIRoot_SwitchSceneScript : public Component {
public:
  enum class Status { None, Start, Run, End };  // Start: covering the screen; Run: covered; End: uncovering it

  Ref<Canvas> SwitchScene;
  Ref<Object> Image_Mask;

  UIRoot_SwitchSceneScript() = default;
  UIRoot_SwitchSceneScript(const UIRoot_SwitchSceneScript&) = delete;

  void StartAnim(const SwitchSceneAnimData& animData);  // starts an animation; a running animation ends at once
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
  uint64_t run_ = 0;  // number of the current animation; detects templates that were loaded for a previous animation
  Ref<Object> animGo_;
};

}  // namespace Ostra::SwitchSceneAnim
