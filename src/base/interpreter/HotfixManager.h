#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/Callback.h"

namespace Ostra {

class Domain;
class ProgressItem_LoadAssetsAsync;
class IProgressItemBase;

// Small scripts that mend the client between its releases. The asset "HotfixList" names them, one a line; each defines
// a global table of its own name, whose DisposeLuaFuncs() takes back what it did.
class HotfixManager : public Singleton<HotfixManager>, public Bindable {
public:
  static constexpr const char* HotfixItemFileName = "HotfixList";
  ~HotfixManager();

  // Calls back when the patches run, or at once when there is nothing to wait for.
  void Init(const Callback<>& onInitFinished);
  void Dispose();

private:
  void handleOnStatusChange(IProgressItemBase& loading);
  void runPatches();
  void onUpdate();

  bool init_ = false;
  std::vector<Callback<>> onInitFinished_;  // while loading: all who wait
  std::vector<std::string> hotfixFileNames_;
  std::shared_ptr<ProgressItem_LoadAssetsAsync> loading_;
  std::shared_ptr<Domain> luaEnv_;
};

}  // namespace Ostra
