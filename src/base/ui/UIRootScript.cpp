#include "ui/UIRootScript.h"

#include "app/Input.h"
#include "canvas/EventSystem.h"
#include "core/EventHelper.h"
#include "ui/FrontWindow.h"

namespace Ostra {

void UIRootScript::onCreated() {
  UICamera->clearsColor = false;  // the interface is drawn over the scene
  SwitchScene->object().setActive(true);
  Ostra::TouchEvent::SetInstance(TouchEvent);
}

// Enter confirms the front window, unless a text field is selected. Repeated events of a held key are ignored.
void UIRootScript::onFrame() {
  static constexpr Key kKeys[] = {Key::Return, Key::KeypadEnter};
  Input& input = service<Input>();
  const auto isIn = [](const auto& keys) {
    return std::ranges::any_of(kKeys, [&](Key key) { return keys.contains(key); });
  };
  const bool wasHeld = std::exchange(isReturnHeld_, isIn(input.held));
  if (wasHeld || !isIn(input.pressed) || service<EventSystem>().selected() || !confirmFrontWindow()) return;
  for (const Key key : kKeys) input.pressed.erase(key);  // the window below must not react to the same key
}

void UIRootScript::SetWaitMaskActive(bool value, const std::string& text) {
  waitMaskNum_ += value ? 1 : -1;
  if (waitMaskNum_ < 0) EventHelper::DoException("等待蒙蔽状态错误,某些地方多调用关闭了");
  WaitMask->Show(waitMaskNum_ > 0, text);
  // The mask only catches new touches. Another finger may already be on a button.
  if (value) service<EventSystem>().cancelClicks();
}

void UIRootScript::SetTimeOut(float seconds, Callback<> action) { start(wait(seconds, std::move(action))); }

Routine UIRootScript::wait(float time, Callback<> action) {
  co_await seconds(time);
  action();
}

void UIRootScript::SetBorder(float match, vec2 ui, vec2 screen) {
  UIBorder->setMatchWidthOrHeight(match);
  UIBorder->setReferenceResolution(ui);
  const auto placeX = [](RectTransform& image, float x) { image.setAnchoredPosition({x, image.anchoredPosition().y}); };
  const auto placeY = [](RectTransform& image, float y) { image.setAnchoredPosition({image.anchoredPosition().x, y}); };
  placeY(*Image_Top, (screen.y + Image_Top->size().y) / 2);
  placeY(*Image_Bottom, -(screen.y + Image_Bottom->size().y) / 2);
  placeX(*Image_Left, -(screen.x + Image_Left->size().x) / 2);
  placeX(*Image_Right, (screen.x + Image_Right->size().x) / 2);
}

const MemberTable<UIRootScript> kUIRootScript =
    Members<&UIRootScript::TouchEvent, &UIRootScript::BlackMask, &UIRootScript::WaitMask,
        &UIRootScript::UICanvasTemplate, &UIRootScript::SwitchScene, &UIRootScript::UIBorder, &UIRootScript::Image_Top,
        &UIRootScript::Image_Bottom, &UIRootScript::Image_Right, &UIRootScript::Image_Left, &UIRootScript::UICamera>{};

}  // namespace Ostra
