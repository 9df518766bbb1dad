#include <regex>

#include "ModuleText.h"
#include "Packing.h"
#include "hotscript/HotScriptManager.h"

// Runs the module once, so that files with errors are refused.
void packModule(Packing& packing) {
  std::string text = moduleText(packing.content / "module");
  try {
    Ostra::runModule(*Ostra::ScriptDomain::make(), text);
  } catch (const std::exception& error) {
    // The first line is, for example, "Bag:65: unexpected symbol". The others are the call stack.
    static const std::regex kPlace(R"(^([\w/]+):(\d+): )");
    const std::string what = error.what();
    packing.fault("module: " + std::regex_replace(what.substr(0, what.find('\n')), kPlace, "$1.lua:$2: "));
  }
  packing.files["GameAssets/HotScript/HotScriptDLL.bytes"] = std::move(text);
}
