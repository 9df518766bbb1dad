#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "objects/Template.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

// How long tests wait for other threads or for the local service. Only a fault makes a test wait that long. On a busy
// computer or with the thread sanitizer, everything may take a hundred times longer than usual.
inline constexpr std::chrono::minutes kPatience{2};

// Records all log lines since its creation and doesn't print them. Tests remove the lines that they expect. If
// errors or warnings remain at the end of a WorldTest, it fails.
class LogRecorder {
public:
  LogRecorder();
  ~LogRecorder();

  // Removes the first log line that contains the text. Returns false if there is no such line.
  bool take(std::string_view part);
  std::vector<std::string> faults() const;  // errors, warnings and exceptions that no test has removed
  std::vector<LogLine> lines() const;
  void clear();

private:
  struct Lines;  // the log lines, with a mutex: any thread may log
  std::shared_ptr<Lines> lines_;
  std::shared_ptr<void> listening_;
};

// Gives each test a world of its own. Its time doesn't depend on the computer's clock: tests run frames, or set
// `wallTime` or `stopwatch`.
class WorldTest : public testing::Test {
protected:
  WorldTest();
  ~WorldTest() override;

  void frames(int count = 1, double seconds = 0.1);
  // Waits for work of other threads. Throws after kPatience.
  void framesUntil(const std::function<bool()>& isSo, double seconds = 0.1);
  Ref<Object> make(std::string_view templateJson);  // instantiates a template

  // Ends the world and begins a new one with the same data folder, like a restart of the client.
  void restart();
  std::filesystem::path dataFolder();  // empty at the start of each test

  WallTime wallTime{std::chrono::sys_days{std::chrono::year{2026} / 3 / 14}};
  double stopwatch = 0;
  LogRecorder log;

private:
  void begin();
  std::filesystem::path folder_;
  std::unique_ptr<World> world_;
};

}  // namespace Ostra
