#pragma once

#include "objects/Template.h"
#include "ui/UIID.h"
#include "world/Event.h"

namespace Ostra {
class UICanvasScript;
}

namespace Ostra::KvLib {

// Base of all screens. The screen's layer creates it and calls Init, which calls init. At least one frame later, after
// the layout, the layer calls Open. It calls OpenAnimFinished when the screen is fully visible, and at the end
// CloseWidget, which calls Close. The template sets the fields in the table of the screen's class (see MemberTable). A
// copy of a screen only has the values of these fields.
class BaseWidget : public Component, public NeedsAllReferences {
public:
  int32_t LayerOrder = 0;  // sorting order of the screen's canvas
  int32_t Z = 0;           // depth of the screen inside its layer; the smaller, the closer to the camera
  ValueList args;          // parameters with which the screen was opened; cleared when it closes

  Event<> OnInitFinished;
  Event<std::string> onSetParamFinished;  // receives the screen's id
  Event<> OnClose;
  // For all screens: receives the screen's id and its status. The status is empty when the screen closes.
  static Global<Event<std::string, std::string>> OnChangeStatus;

  BaseWidget() = default;
  BaseWidget(const BaseWidget&) = delete;

  const std::string& TargetUIID() const { return targetUIID_; }
  Ref<Ostra::UICanvasScript> UICanvasScript() const { return uiCanvasScript_; }
  UILayerType LayerID() const { return UIIDAttributeManager::Instance().GetUILayerType(targetUIID_); }

  void Init(std::string targetUIID, Ref<Ostra::UICanvasScript> uiCanvasScript, ValueList args);
  void SetLayerOrder(int32_t layerOrder) { LayerOrder = layerOrder; }
  void SetUIStatus(const std::string& uiStatus);
  void CloseThis();  // closes the screen with the usual animation of its style

  virtual void SetActive(bool active) { object().setActive(active); }
  // Passes a new parameter to an open screen. The callback replaces the previous one.
  virtual void SetParam(const Value& param, Callback<std::string> onSetParamFinished = {});
  virtual void CloseWidget();
  virtual void OpenAnimFinished() {}
  virtual void Open() {}

protected:
  virtual void init() { initFinished(); }  // an override must call initFinished when the screen is ready
  virtual void setParam(const Value& param);
  virtual void Close() {}
  void initFinished();
  void setParamFinsihed();

private:
  std::string targetUIID_;
  Ref<Ostra::UICanvasScript> uiCanvasScript_;
};

// Base of screens that other code finds with Instance() instead of the UIManager. The parameter is the screen's own
// class, as in `class Panel_Shop : public BaseWidgetSingleton<Panel_Shop>`.
template <class T>
class BaseWidgetSingleton : public BaseWidget {
public:
  static Ref<T> Instance() { return instance(); }  // null before the screen is created and after it has closed

  // Overrides of onCreated(), Open() and Close() must call the versions of this class first.
  void onCreated() override { instance() = static_cast<T*>(this); }
  void Open() override { instance() = static_cast<T*>(this); }

protected:
  void Close() override { instance() = nullptr; }

private:
  static Ref<T>& instance() { return service<Ref<T>>(); }
};

}  // namespace Ostra::KvLib
