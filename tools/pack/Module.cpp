#include "ModuleText.h"
#include "Packing.h"
#include "hotscript/HotScriptManager.h"

// Runs the module once, so that files with errors are refused.
void packModule(Packing& packing) {
  std::string text = moduleText(packing.content / "module");
  try {
    Ostra::runModule(*Ostra::ScriptDomain::make(), text);
  } catch (const std::exception& error) {
    packing.fault(fmt::format("module: {}", error.what()));
  }
  packing.files["GameAssets/HotScript/HotScriptDLL.bytes"] = std::move(text);
}
