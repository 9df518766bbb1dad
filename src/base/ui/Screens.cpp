#include "ui/Screens.h"

#include "assets/AssetItemManager_IconObjectDictionary.h"
#include "ui/Parts.h"
#include "ui/widgets/GameButton.h"

namespace Ostra {

std::shared_ptr<Sprite> iconOf(IconType set, const std::string& name) {
  return AssetItemManager_IconObjectDictionary::Instance().GetIconSprite(set, name);
}

Ref<KvLib::BaseWidget> frontWindow() {
  Ref<KvLib::BaseWidget> front;
  for (const Ref<KvLib::BaseWidget>& screen : findComponents<KvLib::BaseWidget>()) {
    if (screen->TargetUIID().empty()) continue;
    const UILayerType layer =
        screen->LayerID();  // below are what belongs to the scene, and above lines that go by themselves
    const bool isPanel = UIIDAttributeManager::Instance().GetUIStyleType(screen->TargetUIID()) != UIStyleType::Dialog;
    if (layer < UILayerType::WindowLayer || (isPanel && layer >= UILayerType::TipLayer)) continue;
    if (!front || screen->LayerOrder > front->LayerOrder) front = screen;
  }
  return front;
}

bool closeFrontWindow() {
  const Ref<KvLib::BaseWidget> front = frontWindow();
  if (!front) return false;
  const Ref<Object> closing = partNamed(front->object(), "Button_Close");
  if (const Ref<GameButton> button = closing && closing->activeInTree() ? closing->component<GameButton>() : nullptr)
    return button->Click(), true;
  if (!UIIDAttributeManager::Instance().IsClickMaskClose(front->TargetUIID())) return false;
  screens().Close(front);
  return true;
}

}  // namespace Ostra
