#pragma once

#include "canvas/CanvasGroup.h"
#include "canvas/PointerEvent.h"
#include "guide/GuidePointer.h"
#include "guide/HollowOut.h"
#include "ui/BaseWidget.h"

namespace Ostra {

// Covers the screen, and hears each tap on it.
class SpotlightButton : public Component, public PointerDownHandler, public PointerClickHandler {
public:
  Event<PointerEvent> OnButtonPointerClick;
  void OnPointerDown(const PointerEvent&) override {}
  void OnPointerClick(const PointerEvent& event) override;
};

// Shows the player one thing on the screen. The next tap ends it; one on that thing goes there, too.
class Panel_SpotlightScript : public KvLib::BaseWidget {
public:
  struct Param {
    Ref<Object> GameTrans;  // what is shown; none: the screen closes again
    int32_t BlackBK = 0;    // 1: all else is darkened
  };
  static void Show(const Param& param);

  Ref<HollowOutHelper> HollowOut;
  Ref<CanvasGroup> ImageCanvas;
  Ref<SpotlightButton> Button_BG;
  Ref<GuidePointer> Pointer;
  Event<Param> OnOpen;

  void Open() override;
};

}  // namespace Ostra
