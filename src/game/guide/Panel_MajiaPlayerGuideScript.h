#pragma once

#include "canvas/Image.h"
#include "ui/BaseWidget.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// Shows a hand at a position on the screen. The arguments are x and y, from the centre. A tap on the hand closes the
// screen.
class Panel_MajiaPlayerGuideScript : public KvLib::BaseWidget {
public:
  Ref<Object> ShowGuideHandObj;
  Ref<GameButton> ButtonOnClick;
  Ref<Ostra::Image> Image;

  void Open() override;
  void ShowGuideHand(int32_t x, int32_t y);
  void OnClickButton();
};

}  // namespace Ostra
