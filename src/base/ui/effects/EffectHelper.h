#pragma once

#include "animation/Animator.h"
#include "canvas/Image.h"

namespace Ostra {

// Creates an effect as a child of its object when the object starts.
class EffectHelper : public Component {
public:
  enum class EffectPos : int32_t { UI, Battle };

  EffectPos PosType = EffectPos::UI;
  std::string DetailPath;  // folder of the effect; empty: none
  std::string EffectName;
  float ScaleNum = 1;
  // True: adds SortOrder to the sorting orders that the effect's template has stored. See
  // ChangeRendererSortingOrderScript.
  bool ChangeOrder = false;
  int32_t SortOrder = 1;

  void onStart() override;
};

// Base of components for animations that reveal a reward, such as a chest that opens. The animations of chests and
// single cards call Finish() at their end.
class EffectControlBase : public Component {
public:
  Ref<Animator> aim;        // null: the animator on its own object
  int32_t OrderOffset = 0;  // added to the sorting order of the effects that it creates, if it is above 0
  Callback<> OnFinish;

  EffectControlBase() = default;
  EffectControlBase(const EffectControlBase&) = delete;
  const Ref<Animator>& Aim();

protected:
  void onFinish();
  void resetSortOrder(Ref<Object> obj) const;
  Ref<Object> addEffectBeside(const std::string& name) const;
};

// The animation of a chest that opens.
class EffectSpoil : public EffectControlBase {
public:
  Ref<Image> Box, Box_Open;  // the pictures of the closed and of the open chest

  void Init(const std::string& codename, Callback<> finishCb);  // without a callback, keeps the previous callback
  void Finish();
  void Reset();

  void onStart() override { clickEffect_ = addEffectBeside("Effect_Spoil_dianji"); }

private:
  Ref<Object> clickEffect_, spoilEffect_;
};

}  // namespace Ostra
