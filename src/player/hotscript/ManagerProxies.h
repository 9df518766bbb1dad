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
class ScriptTablesProxy : public HotProxy, public IHotScriptConfigManager {
public:
  using HotProxy::HotProxy;
  void Init() override { init_(); }
  std::vector<std::string> FileNames() const override { return fileNames_(); }
  void LoadAllLocalData(const TableFiles& files) override;
  int32_t LoadCount() const override { return loadCount_; }
  void UnloadAllLocalData() override;
  bool IsInit() const override { return isInit_(); }

private:
  HotProperty<bool> isInit_{this, "IsInit"};
  HotProperty<std::vector<std::string>> fileNames_{this, "FileNames"};
  HotMethod<void(Value)> loadAllLocalData_{this, "LoadAllLocalData"};
  HotMethod<void()> unloadAllLocalData_{this, "UnloadAllLocalData"};
  HotMethod<void()> init_{this, "Init"};
  HotProperty<int32_t> count_{this, "LoadCount"};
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
  HotProperty<std::string> targetUIID_{this, "TargetUIID"};
  HotMethod<void()> onBaseWidgetShowBefore_{this, "OnBaseWidgetShowBefore"};
  HotMethod<void()> onBaseWidgetHideAfter_{this, "OnBaseWidgetHideAfter"};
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

  HotProperty<float> progress_{this, "Progress"};
  HotProperty<Progress::ProgressItemStatus> status_{this, "Status"};
  HotEvent<HotObject> onProgressChange_{this, "OnProgressChange"}, onStatusChange_{this, "OnStatusChange"};
  HotMethod<void(bool)> start_{this, "Start"};
  HotMethod<void()> stop_{this, "Stop"}, dispose_{this, "Dispose"};
};

}  // namespace Ostra
