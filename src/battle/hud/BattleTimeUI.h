#pragma once

#include "canvas/Text.h"
#include "objects/Template.h"

namespace Ostra {

// A clock in words, "01分" and "05秒". Its last half minute blinks, and the last ten seconds of a battle beat.
class BattleTimeUI : public Component, public NeedsAllReferences {
public:
  static constexpr int32_t TIME_TYPE_BATTLE = 0, TIME_TYPE_SEARCH = 1;

  Ref<Text> MinText, SecText;
  int32_t MinNumber = 0, SecNumber = 0;
  bool DisableAnim = false;

  void SetType(int32_t type);
  void SetTime(int32_t time);  // in seconds
  void StopAnim() { DisableAnim = true; }

  void onEnabled() override { start(blink()); }
  void onFrame() override;

private:
  Routine blink();
  void UpdateHalfSecond();

  int32_t m_type = TIME_TYPE_BATTLE;
  float curTimeTextScale = 0;  // how far the present beat has come
  float atZero_ = 0;           // seconds since the time ran out
};

}  // namespace Ostra
