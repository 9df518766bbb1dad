#pragma once

#include <memory>
#include <string>
#include <vector>

#include "core/Singletons.h"
#include "values/Callback.h"

namespace Ostra {

class ScriptDomain;
class ProgressItem_LoadAssetsAsync;
class IProgressItemBase;

// Runs patches: small scripts that fix the client between releases. The asset "HotfixList" contains one name per line.
// Each patch defines a global table with its own name, whose DisposeLuaFuncs() undoes the patch.
class HotfixManager : public Singleton<HotfixManager>, public CallbackReceiver {
public:
  static constexpr const char* HotfixItemFileName = "HotfixList";
  ~HotfixManager();

  // Loads and runs the patches, then calls back. Calls back at once if there is nothing to run.
  void Init(const Callback<>& onInitFinished);
  void Dispose();  // undoes the patches

private:
  void handleOnStatusChange(IProgressItemBase& loading);
  void runPatches();
  void onUpdate();

  bool init_ = false;
  std::vector<Callback<>> onInitFinished_;  // callbacks that wait for the patches
  std::vector<std::string> hotfixFileNames_;
  std::shared_ptr<ProgressItem_LoadAssetsAsync> loading_;
  std::shared_ptr<ScriptDomain> luaEnv_;
};

}  // namespace Ostra
