#pragma once

#include <filesystem>
#include <memory>

#include "core/Singletons.h"
#include "world/Log.h"

namespace Ostra {

// Copies the main thread's log into a file of its own for each run, named after the start: 2026-03-05-14-07-09_Log.txt.
// A long run begins further ones; the last ten are kept.
class LogConsole : public Singleton<LogConsole> {
public:
  void Init();
  void HandleLog(const LogLine& line);  // a line that can't be written is dropped

private:
  void begin();

  std::filesystem::path completePath_;
  std::shared_ptr<void> listening_;
};

// What developers trace while they work on the client. It is written nowhere.
struct EditorLog {
  template <class... A>
  static void Log(const A&...) {}
  template <class... A>
  static void TimeLog(const A&...) {}
};

}  // namespace Ostra
