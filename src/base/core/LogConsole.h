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
  void HandleLog(const LogLine& line);  // if a line can't be written, it is lost

private:
  void startFile();

  std::filesystem::path completePath_;
  std::shared_ptr<void> subscription_;
};

// Traces for debugging. The functions do nothing until a developer changes them.
struct EditorLog {
  template <class... A>
  static void Log(const A&...) {}
  template <class... A>
  static void TimeLog(const A&...) {}
};

}  // namespace Ostra
