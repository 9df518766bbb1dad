#pragma once

#include "objects/Template.h"
#include "ui/SwitchSceneAnim.h"
#include "ui/TouchEvent.h"
#include "ui/WaitMaskScript.h"

namespace Ostra {

// The object under which the whole interface hangs, for as long as the game runs. The resource "UIRoot" brings it.
class UIRootScript : public Component {
public:
  Ref<Ostra::TouchEvent> TouchEvent;
  Ref<Object> BlackMask;
  Ref<WaitMaskScript> WaitMask;
  std::shared_ptr<Template> UICanvasTemplate;  // of each screen's canvas
  Ref<SwitchSceneAnim::UIRoot_SwitchSceneScript> SwitchScene;
  Ref<CanvasScaler> UIBorder;  // around what the interface leaves free on screens of unusual shape
  Ref<RectTransform> Image_Top, Image_Bottom, Image_Right, Image_Left;
  Ref<Camera> UICamera;

  void SetWaitMaskActive(bool value, const std::string& text);
  void SetTimeOut(float seconds, Callback<> action);  // of the game clock
  void SetBorder(float canvasScalerMatchWidthOrHeight, vec2 uiResolution, vec2 screenResolution);

  void onCreated() override;
  void onFrame() override;

private:
  static Routine wait(float time, Callback<> action);

  int32_t waitMaskNum_ = 0;
  bool isReturnHeld_ = false;
};

}  // namespace Ostra
