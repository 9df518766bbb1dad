#pragma once

#include "animation/Animator.h"
#include "canvas/Image.h"

namespace Ostra {

// Puts an effect below its object when it starts.
class EffectHelper : public Component {
public:
  enum class EffectPos : int32_t { UI, Battle };

  EffectPos PosType = EffectPos::UI;
  std::string DetailPath;  // the folder of the effect; empty: none
  std::string EffectName;
  float ScaleNum = 1;
  bool ChangeOrder = false;  // draws it so much later
  int32_t SortOrder = 1;

  void onStart() override;
};

// An animated reveal: its animation calls Finish at the end.
class EffectControlBase : public Component {
public:
  Ref<Animator> aim;        // none: that on its own object
  int32_t OrderOffset = 0;  // added to the sorting order of the effects that it makes
  Callback<> OnFinish;

  EffectControlBase() = default;
  EffectControlBase(const EffectControlBase&) = delete;
  const Ref<Animator>& Aim();

protected:
  void onFinish();
  void resetSortOrder(Ref<Object> obj) const;
  Ref<Object> addEffectBeside(const std::string& name) const;
};

// The opening of a box with spoils.
class EffectSpoil : public EffectControlBase {
public:
  Ref<Image> Box, Box_Open;  // closed and opened

  void Init(const std::string& codename, Callback<> finishCb);  // no callback: that of the last time stays
  void Finish();
  void Reset();

  void onStart() override { clickEffect_ = addEffectBeside("Effect_Spoil_dianji"); }

private:
  Ref<Object> clickEffect_, spoilEffect_;
};

}  // namespace Ostra
