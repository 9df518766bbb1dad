#pragma once

#include "objects/Template.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// Lets all heroes cast their skills by themselves, or none. It is on while all who have come do so.
class UIAutoButton : public Component, public NeedsAllReferences {
public:
  Ref<Object> moveObj;  // the knob
  float moveTime = 0.15f, moveDistance = 40;

  void OnClickAutoBtn();
  void Init();              // as the player left it
  void SetAutoBtnStatus();  // some have come, or were told otherwise
  void onCreated() override;

private:
  void slide(bool isAuto);
  void SetAllAutoOrNot(bool isAuto);

  vec3 off_{0};  // where the knob stands then
  bool isAutoBattle = false, isMove = false;
};

}  // namespace Ostra
