#pragma once

#include <memory>

#include "core/EventHelper.h"
#include "ui/Screens.h"
#include "ui/UIManager.h"
#include "world/Log.h"

namespace Ostra {

// The logic of a screen, separate from its widget. The controller exists once and is notified when its screen opens and
// closes.
class IUICtrl {
public:
  virtual ~IUICtrl() = default;
  virtual std::string TargetUIID() const = 0;
  virtual void OnBaseWidgetShowBefore() = 0;
  virtual void OnBaseWidgetHideAfter() = 0;
};

// Base of the controller of a screen:
//
//   class Panel_LoginWindowCtrl : public UICtrl<Panel_LoginWindowScript>, public Singleton<Panel_LoginWindowCtrl> {
//     std::string TargetUIID() const override { return UIID::Panel_LoginWindow; }
//     void addEvents() override { targetWidget->Button_Login->onClick += ...; }
//     void removeEvents() override {}
//   };
//   const UICtrlRegistration<Panel_LoginWindowCtrl> kPanel_LoginWindowCtrl;  // in the .cpp
template <class T>
class UICtrl : public IUICtrl {
public:
  void OnBaseWidgetShowBefore() override {
    if (targetWidget) return Log::error("界面重复创建:{}", TargetUIID());
    targetWidget = screens().Get<T>(TargetUIID());
    addEvents();
  }
  void OnBaseWidgetHideAfter() override {
    removeEvents();
    targetWidget = nullptr;
  }

protected:
  virtual void addEvents() = 0;
  virtual void removeEvents() = 0;

  Ref<T> targetWidget;  // null while the screen isn't open
};

// A controller class for UICtrlManager::Init.
struct UICtrlClass {
  std::string name;
  IUICtrl* (*instance)();  // returns the controller; null if it doesn't exist

  template <class T>
  static UICtrlClass of() {
    return {typeOf<T>().name(), []() -> IUICtrl* { return &T::Instance(); }};
  }
  static std::vector<UICtrlClass>& declared();
};

// Registers a controller class when the program starts, so that UICtrlManager::Init finds it.
template <class T>
struct UICtrlRegistration {
  UICtrlRegistration() { UICtrlClass::declared().push_back(UICtrlClass::of<T>()); }
};

// Notifies controllers when their screens open and close.
class UICtrlManager : public Singleton<UICtrlManager>, public CallbackReceiver {
public:
  void Init(const std::vector<UICtrlClass>& classes = UICtrlClass::declared());

  // The controllers of the script module by screen id. Each replaces the client's controller of the same screen.
  using Controllers = OrderedMap<std::string, std::shared_ptr<IUICtrl>>;
  void Fill(const Controllers& controllers);

private:
  void handleShowUIBefore(std::string uiID);
  void handleCloseUIAfter(std::string uiID);

  Controllers gameCtrlDictionary_;
};

}  // namespace Ostra
