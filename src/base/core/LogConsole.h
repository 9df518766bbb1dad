#pragma once

#include <filesystem>
#include <memory>

#include "core/Singletons.h"
#include "world/Log.h"

namespace Ostra {

// Writes the main thread's log to a file. Each start creates a file, named after the time: 2026-03-05-14-07-09_Log.txt.
// Nothing deletes these files, so GameConfig::IsOpenLog should only be true while a fault is looked for.
class LogConsole : public Singleton<LogConsole> {
public:
  void Init();
  void HandleLog(const LogLine& line);  // writes a line; if that fails, the line is lost

private:
  std::filesystem::path completePath_;
  std::shared_ptr<void> subscription_;
};

// Traces for debugging. Both functions are empty; a developer can change them to write somewhere.
struct EditorLog {
  template <class... A>
  static void Log(const A&...) {}
  template <class... A>
  static void TimeLog(const A&...) {}
};

}  // namespace Ostra
