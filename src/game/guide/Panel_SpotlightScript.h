#pragma once

#include "canvas/CanvasGroup.h"
#include "canvas/PointerEvent.h"
#include "guide/GuidePointer.h"
#include "guide/HollowOut.h"
#include "ui/BaseWidget.h"

namespace Ostra {

// Covers the screen, and raises an event for each tap.
class SpotlightButton : public Component, public PointerDownHandler, public PointerClickHandler {
public:
  Event<PointerEvent> OnButtonPointerClick;
  void OnPointerDown(const PointerEvent&) override {}
  void OnPointerClick(const PointerEvent& event) override;
};

// Shows the player one control or object. The next tap closes the screen. A tap on the control also reaches the
// control.
class Panel_SpotlightScript : public KvLib::BaseWidget {
public:
  struct Param {
    Ref<Object> GameTrans;  // the control or object that is shown to the player; null: the screen closes at once
    int32_t BlackBK = 0;    // 1: darkens the rest of the screen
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
