#pragma once

#include <deque>

#include "canvas/CanvasGroup.h"
#include "canvas/Text.h"
#include "match/BattleScreenHooks.h"
#include "ui/BaseWidget.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class ItemBoxScript;

// Shows short messages one after another. A message with BattleTip::stays replaces all others. Until it is closed, new
// messages are ignored.
class Panel_BattleTipScript : public KvLib::BaseWidgetSingleton<Panel_BattleTipScript> {
public:
  Ref<CanvasGroup> Group_Tip;
  Ref<Object> Group_Qizi, Group_Hero;  // Group_Qizi: a flag; Group_Hero: a hero's face
  Ref<Text> Text_Tip;
  Ref<GameButton> Button_Skip;  // visible while the gate is attacked

  void ShowTips(const BattleTip& tip);
  void CloseTips();
  void ShowSkipButton(bool show) { Button_Skip->object().setActive(show); }

  void Open() override;
  void onFrame() override;
  void onDisabled() override;  // forgets all messages

private:
  void setData(const BattleTip& tip);
  void fadeOut();  // ends the message that is visible

  std::deque<BattleTip> queue_;
  float secondsLeft_ = 0;   // seconds for which the current message is still shown; infinite for a message that stays
  bool isBlocked_ = false;  // a message that stays is shown, or is the next one
  Ref<ItemBoxScript> face_;
};

}  // namespace Ostra
