#pragma once

#include <filesystem>
#include <memory>

#include "core/Singletons.h"
#include "world/Log.h"

namespace Ostra {

// Copies the main thread's log to a file for each start, named after the time: 2026-03-05-14-07-09_Log.txt. If a file
// becomes too long, another one is started. The last ten files are kept.
class LogConsole : public Singleton<LogConsole> {
public:
  void Init();
  void HandleLog(const LogLine& line);  // lines that can't be written are dropped

private:
  void begin();

  std::filesystem::path completePath_;
  std::shared_ptr<void> listening_;
};

// For traces during development. They aren't written anywhere.
struct EditorLog {
  template <class... A>
  static void Log(const A&...) {}
  template <class... A>
  static void TimeLog(const A&...) {}
};

}  // namespace Ostra
