#include "hotscript/ManagerProxies.h"

#include <future>

#include "core/ThreadRun.h"
#include "world/MainThread.h"

namespace Ostra {

void ScriptModuleTables::LoadAllLocalData(const TableFiles& files) {
  const auto load = [this, &files] {
    if (loadAllLocalData_) {
      ValueMap all;
      for (const auto& [name, file] : files) all[name] = *file;
      loadAllLocalData_(std::move(all));
    }
    loadCount_ = count_();
  };
  if (onMainThread()) return load();
  const auto done = std::make_shared<std::promise<void>>();
  std::future<void> loaded = done->get_future();
  ThreadRun::QueueOnMainThread([load, done = std::move(done)] {
    try {
      load();
      done->set_value();
    } catch (...) {
      done->set_exception(std::current_exception());
    }
  });
  while (loaded.wait_for(std::chrono::milliseconds(50)) != std::future_status::ready)
    if (!World::current().playing()) return;  // the client is closing, and the main thread waits for this thread
  loaded.get();
}

void ScriptModuleTables::UnloadAllLocalData() {
  unloadAllLocalData_();
  loadCount_ = 0;
}

HotProgressTask::HotProgressTask(HotObject instance) : HotProxy(std::move(instance)) {
  onProgressChange_ += {this, &HotProgressTask::handleOnProgressChange};
  onStatusChange_ += {this, &HotProgressTask::handleOnStatusChange};
}

// If C++ code passes the proxy of a script object to a script, the script receives the script object itself.
const ProxyInterfaceRegistration<IUICtrl> kUICtrlProxies;
const ProxyInterfaceRegistration<IProgressItemBase> kProgressItemProxies;

}  // namespace Ostra
