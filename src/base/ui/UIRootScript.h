#pragma once

#include "objects/Template.h"
#include "ui/SwitchSceneAnim.h"
#include "ui/TouchEvent.h"
#include "ui/WaitMaskScript.h"

namespace Ostra {

// The root object of the interface. It is created from the resource "UIRoot" and exists as long as the game.
class UIRootScript : public Component {
public:
  Ref<Ostra::TouchEvent> TouchEvent;
  Ref<Object> BlackMask;
  Ref<WaitMaskScript> WaitMask;
  std::shared_ptr<Template> UICanvasTemplate;  // template of each screen's canvas
  Ref<SwitchSceneAnim::UIRoot_SwitchSceneScript> SwitchScene;
  // Black bars at the edges of the screen. They are only visible if its aspect ratio is beyond 10:1 or 1:10.
  Ref<CanvasScaler> UIBorder;
  Ref<RectTransform> Image_Top, Image_Bottom, Image_Right, Image_Left;
  Ref<Camera> UICamera;

  void SetWaitMaskActive(bool value, const std::string& text);
  void SetTimeOut(float seconds, Callback<> action);  // calls the function after this time of the game clock
  void SetBorder(float canvasScalerMatchWidthOrHeight, vec2 uiResolution, vec2 screenResolution);

  void onCreated() override;
  void onFrame() override;

private:
  static Routine wait(float time, Callback<> action);

  int32_t waitMaskNum_ = 0;
  bool isReturnHeld_ = false;
};

}  // namespace Ostra
