#include "ui/FrontWindow.h"

#include "ui/ChildComponents.h"
#include "ui/Screens.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

namespace {

bool isDialog(const KvLib::BaseWidget& screen) {
  return UIIDAttributeManager::Instance().GetUIStyleType(screen.TargetUIID()) == UIStyleType::Dialog;
}

Ref<GameButton> buttonOf(const KvLib::BaseWidget& window, const char* name) {
  const Ref<Object> part = childNamed(window.object(), name);
  return part && part->activeInTree() ? part->component<GameButton>() : nullptr;
}

bool click(const KvLib::BaseWidget& window, const char* name) {
  const Ref<GameButton> button = buttonOf(window, name);
  if (!button) return false;
  button->ClickByKey();  // this may destroy the button
  return true;
}

}  // namespace

// Ignores screens on BackLayer and MainViewLayer, because they belong to the scene. On TipLayer and RootLayer, only
// dialogs count, because other screens there close by themselves.
Ref<KvLib::BaseWidget> frontWindow() {
  Ref<KvLib::BaseWidget> front;
  for (const Ref<KvLib::BaseWidget>& screen : findComponents<KvLib::BaseWidget>()) {
    if (screen->TargetUIID().empty()) continue;
    const UILayerType layer = screen->LayerID();
    if (layer < UILayerType::WindowLayer || (layer >= UILayerType::TipLayer && !isDialog(*screen))) continue;
    if (!front || screen->LayerOrder > front->LayerOrder) front = screen;
  }
  return front;
}

bool closeFrontWindow() {
  const Ref<KvLib::BaseWidget> front = frontWindow();
  if (!front) return false;
  // If the window shows a subpage, returns to its first page.
  if (buttonOf(*front, "Button_Close") && click(*front, "Button_Back")) return true;
  for (const char* const way : {"Button_Close", "Button_Return", "Button_Home", "Button_Skip"})
    if (click(*front, way)) return true;
  if (UIIDAttributeManager::Instance().IsClickMaskClose(front->TargetUIID())) return screens().Close(front), true;
  // If the window asks a question, presses the button for "no", or the only button.
  const bool asks = front->LayerID() > UILayerType::WindowLayer && isDialog(*front);
  return asks && (click(*front, "Button_Cancel") || click(*front, "Button_OK"));
}

bool leaveView(const std::string& uiID) {
  constexpr const char* kWays[] = {"Button_Cancel", "Button_Close", "Button_Back", "Button_Exit", "Button_Home"};
  const Ref<KvLib::BaseWidget> view = screens().Get(uiID);
  return view && std::ranges::any_of(kWays, [&](const char* way) { return click(*view, way); });
}

bool confirmFrontWindow() {
  const Ref<KvLib::BaseWidget> front = frontWindow();
  return front && click(*front, "Button_OK");
}

}  // namespace Ostra
