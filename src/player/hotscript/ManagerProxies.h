#pragma once

#include <atomic>

#include "core/Progress.h"
#include "interpreter/HotProxy.h"
#include "tables/ExcelData.h"
#include "ui/UICtrl.h"

namespace Ostra {

// Proxies for those objects of the module that the client uses like its own objects. See HotScriptClassMapping.

// The tables of the script module. Scripts run on the main thread, so a worker thread that loads the tables waits for
// the main thread.
class ScriptModuleTables : public HotProxy, public IHotScriptConfigManager {
public:
  using HotProxy::HotProxy;
  void Init() override { init_(); }
  std::vector<std::string> FileNames() const override { return fileNames_(); }
  void LoadAllLocalData(const TableFiles& files) override;
  int32_t LoadCount() const override { return loadCount_; }
  void UnloadAllLocalData() override;
  bool IsInit() const override { return isInit_(); }

private:
  ScriptObjectProperty<bool> isInit_{this, "IsInit"};
  ScriptObjectProperty<std::vector<std::string>> fileNames_{this, "FileNames"};
  ScriptObjectMethod<void(Value)> loadAllLocalData_{this, "LoadAllLocalData"};
  ScriptObjectMethod<void()> unloadAllLocalData_{this, "UnloadAllLocalData"};
  ScriptObjectMethod<void()> init_{this, "Init"};
  ScriptObjectProperty<int32_t> count_{this, "LoadCount"};
  std::atomic<int32_t> loadCount_ = 0;
};

// A controller of the script module. The client uses it like its own controllers.
class HotUICtrl : public HotProxy, public IUICtrl {
public:
  using HotProxy::HotProxy;
  std::string TargetUIID() const override { return targetUIID_(); }
  void OnBaseWidgetShowBefore() override { onBaseWidgetShowBefore_(); }
  void OnBaseWidgetHideAfter() override { onBaseWidgetHideAfter_(); }

private:
  ScriptObjectProperty<std::string> targetUIID_{this, "TargetUIID"};
  ScriptObjectMethod<void()> onBaseWidgetShowBefore_{this, "OnBaseWidgetShowBefore"};
  ScriptObjectMethod<void()> onBaseWidgetHideAfter_{this, "OnBaseWidgetHideAfter"};
};

// A task of the script module. The client uses it like its own tasks. The module's object must pass itself when it
// raises an event, such as self.OnStatusChange(self).
class HotProgressTask : public HotProxy, public IProgressItemBase, public CallbackReceiver {
public:
  explicit HotProgressTask(HotObject instance);
  float Progress() const override { return progress_(); }
  Progress::ProgressItemStatus Status() const override { return status_(); }
  void Start(bool autoDispose) override { start_(autoDispose); }
  void Stop() override { stop_(); }
  void Dispose() override { dispose_(); }

private:
  void handleOnProgressChange(HotObject) { OnProgressChange(*this); }
  void handleOnStatusChange(HotObject) { OnStatusChange(*this); }

  ScriptObjectProperty<float> progress_{this, "Progress"};
  ScriptObjectProperty<Progress::ProgressItemStatus> status_{this, "Status"};
  ScriptObjectEvent<HotObject> onProgressChange_{this, "OnProgressChange"}, onStatusChange_{this, "OnStatusChange"};
  ScriptObjectMethod<void(bool)> start_{this, "Start"};
  ScriptObjectMethod<void()> stop_{this, "Stop"}, dispose_{this, "Dispose"};
};

}  // namespace Ostra
