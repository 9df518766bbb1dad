#pragma once

#include <filesystem>
#include <memory>

#include "core/Singletons.h"
#include "world/Log.h"

namespace Ostra {

// Writes the main thread's log to files. Each start creates a file, named after the time: 2026-03-05-14-07-09_Log.txt.
// If a file becomes too long, another one is started. Besides the current file, the last ten are kept.
class LogConsole : public Singleton<LogConsole> {
public:
  void Init();
  void HandleLog(const LogLine& line);  // writes a line; if that fails, the line is lost

private:
  void startFile();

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
