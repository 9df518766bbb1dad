#pragma once

#include "canvas/Text.h"
#include "objects/Template.h"

namespace Ostra {

// A clock that shows minutes and seconds as "01分" and "05秒". In the last 30 seconds the seconds blink in red. In the
// last ten seconds of a battle, they stay red and pulse instead.
class BattleTimeUI : public Component, public NeedsAllReferences {
public:
  static constexpr int32_t TIME_TYPE_BATTLE = 0, TIME_TYPE_SEARCH = 1;

  Ref<Text> MinText, SecText;
  int32_t MinNumber = 0, SecNumber = 0;
  bool DisableAnim = false;

  void SetType(int32_t type);
  void SetTime(int32_t time);  // seconds
  void StopAnim() { DisableAnim = true; }

  void onEnabled() override { start(blink()); }
  void onFrame() override;

private:
  Routine blink();
  void UpdateHalfSecond();

  int32_t m_type = TIME_TYPE_BATTLE;
  float curTimeTextScale = 0;  // progress of the current pulse, from 0 to 1
  float secondsAtZero_ = 0;    // seconds since the time ran out
};

}  // namespace Ostra
