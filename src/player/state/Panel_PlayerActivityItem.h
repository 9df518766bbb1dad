#pragma once

#include "canvas/Button.h"
#include "canvas/Image.h"
#include "canvas/Text.h"
#include "state/PlayerActivityData.h"

namespace Ostra {

// An entry in the list of running activities.
class Panel_PlayerActivityItem : public Component {
public:
  Ref<Text> Text_Time, Text_Date, Text_Enter, Text_Title, Text_Info;
  Ref<Image> Image_Icon;
  Ref<Button> Button_Enter;

  void Inite(const BaseACTData& activity);
  void onFrame() override;  // updates the countdown

private:
  void handleOnClick();
  BaseACTData activity_;
};

}  // namespace Ostra
