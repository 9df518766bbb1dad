#pragma once

#include "canvas/Image.h"
#include "ui/BaseWidget.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

// A hand at the place that the screen is opened with: x and y, from the middle. A tap on it closes the screen.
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
