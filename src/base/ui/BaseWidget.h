#pragma once

#include "objects/Template.h"
#include "ui/UIID.h"
#include "values/Event.h"

namespace Ostra {
class UICanvasScript;
}

namespace Ostra::KvLib {

// What every screen derives from. Its layer builds it, then calls in this order: Init (which calls init), Open one
// frame later when it is laid out, OpenAnimFinished, and at the end CloseWidget (which calls Close). Its template sets
// the fields that it describes; a copy has these and nothing else.
class BaseWidget : public Component, public NeedsAllReferences {
public:
  int32_t LayerOrder = 0;  // the sorting order of its canvas
  int32_t Z = 0;           // how far in front it stands in its layer
  ValueList args;          // what it was opened with, until it closes

  Event<> OnInitFinished;
  Event<std::string> onSetParamFinished;  // with the screen's id
  Event<> OnClose;
  // Of any widget: the screen's id and what it shows now. Empty when it closes.
  static Global<Event<std::string, std::string>> OnChangeStatus;

  BaseWidget() = default;
  BaseWidget(const BaseWidget&) = delete;

  const std::string& TargetUIID() const { return targetUIID_; }
  Ref<Ostra::UICanvasScript> UICanvasScript() const { return uiCanvasScript_; }
  UILayerType LayerID() const { return UIIDAttributeManager::Instance().GetUILayerType(targetUIID_); }

  void Init(std::string targetUIID, Ref<Ostra::UICanvasScript> uiCanvasScript, ValueList args);
  void SetLayerOrder(int32_t layerOrder) { LayerOrder = layerOrder; }
  void SetUIStatus(const std::string& uiStatus);
  void CloseThis();  // as the player would

  virtual void SetActive(bool active) { object().setActive(active); }
  // Gives new parameters to a screen that is open. The callback replaces that of the last time.
  virtual void SetParam(const Value& param, Callback<std::string> onSetParamFinished = {});
  virtual void CloseWidget();
  virtual void OpenAnimFinished() {}
  virtual void Open() {}

protected:
  virtual void init() { initFinished(); }  // who overrides it calls initFinished when all is there
  virtual void setParam(const Value& param);
  virtual void Close() {}
  void initFinished();
  void setParamFinsihed();

private:
  std::string targetUIID_;
  Ref<Ostra::UICanvasScript> uiCanvasScript_;
};

// For screens that others reach without the screen manager: class Panel_Shop : public BaseWidgetSingleton<Panel_Shop>.
template <class T>
class BaseWidgetSingleton : public BaseWidget {
public:
  static Ref<T> Instance() { return instance(); }  // none while it isn't open

  // Who overrides these calls them first.
  void onCreated() override { instance() = static_cast<T*>(this); }
  void Open() override { instance() = static_cast<T*>(this); }

protected:
  void Close() override { instance() = nullptr; }

private:
  static Ref<T>& instance() { return service<Ref<T>>(); }
};

}  // namespace Ostra::KvLib
