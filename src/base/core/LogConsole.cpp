#include "core/LogConsole.h"

#include <algorithm>
#include <fstream>
#include <vector>

#include "app/Platform.h"
#include "core/LogTime.h"

namespace Ostra {

namespace {

constexpr const char* kEnding = "_Log.txt";

std::string timeText(const char* format) { return date::format(format, date::floor<std::chrono::seconds>(localNow())); }

// The names contain the time, so sorting them by name puts the newest files first.
void removeOldLogs(const std::filesystem::path& folder) {
  constexpr size_t kOldFiles = 10;
  std::error_code error;
  std::vector<std::filesystem::path> logs;
  for (const auto& file : std::filesystem::directory_iterator(folder, error))
    if (file.path().string().ends_with(kEnding)) logs.push_back(file.path());
  std::ranges::sort(logs, std::greater());
  for (size_t i = kOldFiles; i < logs.size(); ++i) std::filesystem::remove(logs[i], error);
}

}  // namespace

void LogConsole::Init() {
  std::error_code error;
  std::filesystem::create_directories(service<Platform>().dataFolder, error);
  startFile();
  subscription_ = Log::listen(Log::From::MainThread, [this](const LogLine& line) { HandleLog(line); });
}

void LogConsole::startFile() {
  const std::filesystem::path& folder = service<Platform>().dataFolder;
  removeOldLogs(folder);
  completePath_ = folder / (timeText("%F-%H-%M-%S") + kEnding);
}

void LogConsole::HandleLog(const LogLine& line) {
  static constexpr const char* kKinds[] = {"Error", "Assert", "Warning", "Log", "Exception"};
  constexpr std::streamoff kMaxFileSize = 4 << 20;
  std::ofstream file(completePath_, std::ios::app);
  file << timeText("%F %T") << '\n'
       << kKinds[static_cast<size_t>(line.kind)] << '\n'
       << line.text << '\n'
       << line.stack() << '\n';
  if (file.tellp() > kMaxFileSize) startFile();
}

}  // namespace Ostra
