#include "core/LogConsole.h"

#include <fstream>

#include "app/Platform.h"
#include "core/LogTime.h"

namespace Ostra {

namespace {

std::string timeText(const char* format) { return date::format(format, date::floor<std::chrono::seconds>(localNow())); }

}  // namespace

void LogConsole::Init() {
  if (subscription_) return;  // the start scene was loaded again
  const std::filesystem::path& folder = service<Platform>().dataFolder;
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  completePath_ = folder / timeText("%F-%H-%M-%S_Log.txt");
  subscription_ = Log::listen(Log::From::MainThread, [this](const LogLine& line) { HandleLog(line); });
}

void LogConsole::HandleLog(const LogLine& line) {
  static constexpr const char* kKinds[] = {"Error", "Assert", "Warning", "Log", "Exception"};
  std::ofstream file(completePath_, std::ios::app);
  file << timeText("%F %T") << '\n'
       << kKinds[static_cast<size_t>(line.kind)] << '\n'
       << line.text << '\n'
       << line.stack() << '\n';
}

}  // namespace Ostra
