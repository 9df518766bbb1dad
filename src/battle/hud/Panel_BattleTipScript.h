#pragma once

#include <deque>

#include "canvas/CanvasGroup.h"
#include "canvas/Text.h"
#include "match/BattleView.h"
#include "ui/BaseWidget.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

class ItemBoxScript;

// Short messages across the screen, one after another. One that stays replaces all others until it is closed.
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
  bool isHeld_ = false;  // by one that stays
  float left_ = 0;       // seconds of the present one
  Ref<ItemBoxScript> face_;
};

}  // namespace Ostra
