#include "ui/UICtrl.h"
#include "ui/Screens.h"

namespace Ostra {

std::vector<UICtrlClass>& UICtrlClass::declared() {
  static std::vector<UICtrlClass> classes;
  return classes;
}

void UICtrlManager::Init(const std::vector<UICtrlClass>& classes) {
  if (classes.empty()) EventHelper::DoException("未找到接口实现!!");
  for (const UICtrlClass& each : classes) {
    IUICtrl* controller = each.instance();
    if (!controller)
      Log::error("{}继承UICtrl但是未找到静态实例!!", each.name);
    else if (gameCtrlDictionary_.contains(controller->TargetUIID()))
      Log::error("UICtrl子类有相同指向UIID!!");
    else
      // The dictionary doesn't own the controller, because controllers are singletons.
      gameCtrlDictionary_[controller->TargetUIID()] = {std::shared_ptr<void>(), controller};
  }
  screens().OnShowUIBefore += {this, &UICtrlManager::handleShowUIBefore};
  screens().OnCloseUIAfter += {this, &UICtrlManager::handleCloseUIAfter};
}

void UICtrlManager::Fill(const Controllers& controllers) {
  for (const auto& [uiID, controller] : controllers) gameCtrlDictionary_[uiID] = controller;
}

void UICtrlManager::handleShowUIBefore(std::string uiID) {
  if (const auto* controller = gameCtrlDictionary_.find(uiID)) (*controller)->OnBaseWidgetShowBefore();
}

void UICtrlManager::handleCloseUIAfter(std::string uiID) {
  if (const auto* controller = gameCtrlDictionary_.find(uiID)) (*controller)->OnBaseWidgetHideAfter();
}

}  // namespace Ostra
