#pragma once

#include <deque>
#include <optional>

#include "canvas/CanvasGroup.h"
#include "canvas/Text.h"
#include "match/BattleView.h"
#include "ui/BaseWidget.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class ItemBoxScript;

// Short messages across the screen, one after another. One that stays comes back after each of them, until it is
// closed.
class Panel_BattleTipScript : public KvLib::BaseWidgetSingleton<Panel_BattleTipScript> {
public:
  Ref<CanvasGroup> Group_Tip;
  Ref<Object> Group_Qizi, Group_Hero;  // a flag, a hero's face
  Ref<Text> Text_Tip;
  Ref<GameButton> Button_Skip;  // while the gate is attacked

  void ShowTips(const BattleTip& tip);
  void CloseTips();
  void ShowSkipButton(bool show) { Button_Skip->object().setActive(show); }

  void Open() override;
  void onFrame() override;

private:
  void setData(const BattleTip& tip);

  std::deque<BattleTip> queue_;
  float left_ = 0;                 // seconds of the present one
  std::optional<BattleTip> held_;  // the one that stays
  bool isHeldShown_ = false;
  Ref<ItemBoxScript> face_;
};

}  // namespace Ostra
