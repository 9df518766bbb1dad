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

// How long tests wait for what other threads, or the local service, have yet to do. Only a fault makes anybody wait so
// long: on a busy computer, or under the thread sanitizer, everything may take a hundred times what it usually takes.
inline constexpr std::chrono::minutes kPatience{2};

// What was logged since it was made, kept off the screen. Lines that a test expects are taken out; what is left at the
// end of a WorldTest fails it.
class LogRecord {
public:
  LogRecord();
  ~LogRecord();

  // Takes out the first line that contains the text; false when there is none.
  bool take(std::string_view part);
  std::vector<std::string> faults() const;  // errors, warnings and exceptions that nobody took
  std::vector<LogLine> lines() const;
  void clear();

private:
  struct Lines;  // which any thread may add to
  std::shared_ptr<Lines> lines_;
  std::shared_ptr<void> listening_;
};

// A world of its own for each test, whose clocks stand still unless told.
class WorldTest : public testing::Test {
protected:
  WorldTest();
  ~WorldTest() override;

  void frames(int count = 1, double seconds = 0.1);
  // For what another thread is working on. Throws when it never comes.
  void framesUntil(const std::function<bool()>& isSo, double seconds = 0.1);
  Ref<Object> make(std::string_view templateJson);  // instantiates what the text describes

  // Ends the world and begins a new one with the same data folder, as a restart does.
  void restart();
  std::filesystem::path dataFolder();  // empty at the start of each test

  WallTime wallTime{std::chrono::sys_days{std::chrono::year{2026} / 3 / 14}};
  double stopwatch = 0;
  LogRecord log;

private:
  void begin();
  std::filesystem::path folder_;
  std::unique_ptr<World> world_;
};

}  // namespace Ostra
