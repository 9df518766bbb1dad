#pragma once

#include "canvas/Image.h"
#include "objects/Template.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// A switch that lets all heroes cast their skills automatically. It is on while all deployed heroes do that.
class UIAutoButton : public Component, public NeedsAllReferences {
public:
  Ref<Object> moveObj;  // the knob, which moves when the switch is tapped
  Ref<Image> Lane;      // the background of the knob, which is golden while the switch is on
  float moveTime = 0.15f, moveDistance = 94.5f;

  void OnClickAutoBtn();
  void Init();    // restores the player's last choice
  void Appear();  // call it when a hero has been deployed; shows the switch if it is hidden
  // These functions switch the button on if all deployed heroes cast automatically, and else off. SetAutoBtnStatus
  // moves the knob, SetAutoBtnStatusShow sets it at once.
  void SetAutoBtnStatus();
  void SetAutoBtnStatusShow();
  void onCreated() override;

private:
  void setAuto(bool isAuto);
  void slide(bool isAuto);
  void show(bool isAuto);
  void SetAllAutoOrNot(bool isAuto);

  vec3 offPosition_{0};  // position of the knob when the switch is off
  bool isAutoBattle = false, isMove = false;
};

}  // namespace Ostra
