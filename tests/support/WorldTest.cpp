#include "WorldTest.h"

#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <mutex>
#include <thread>

#include "app/Platform.h"
#include "world/Global.h"

namespace Ostra {

struct LogRecorder::Lines {
  std::mutex mutex;
  std::vector<LogLine> all;
};

LogRecorder::LogRecorder() : lines_(std::make_shared<Lines>()) {
  Log::setPrinting(false);
  listening_ = Log::listen(Log::From::AnyThread, [lines = lines_](const LogLine& line) {
    const std::scoped_lock lock(lines->mutex);
    lines->all.push_back(line);
  });
}

LogRecorder::~LogRecorder() { Log::setPrinting(true); }

bool LogRecorder::take(std::string_view part) {
  const std::scoped_lock lock(lines_->mutex);
  std::vector<LogLine>& all = lines_->all;
  const auto found =
      std::ranges::find_if(all, [&](const LogLine& line) { return line.text.find(part) != std::string::npos; });
  if (found == all.end()) return false;
  all.erase(found);
  return true;
}

std::vector<LogLine> LogRecorder::lines() const {
  const std::scoped_lock lock(lines_->mutex);
  return lines_->all;
}

void LogRecorder::clear() {
  const std::scoped_lock lock(lines_->mutex);
  lines_->all.clear();
}

std::vector<std::string> LogRecorder::faults() const {
  std::vector<std::string> faults;
  for (const LogLine& line : lines())
    if (line.kind != LogKind::Log) faults.push_back(line.text);
  return faults;
}

WorldTest::WorldTest() { begin(); }

void WorldTest::begin() {
  world_ = std::make_unique<World>();
  world_->clock.wallClock = [this] { return std::atomic_ref(wallTime).load(); };  // workers read it, too
  world_->clock.stopwatch = [this] { return stopwatch; };
  world_->clock.timeZone = "Asia/Shanghai";
  world_->clock.setFixedDelta(0.1f);
  if (!folder_.empty()) service<Platform>().dataFolder = folder_;
}

WorldTest::~WorldTest() {
  world_.reset();
  if (!folder_.empty()) std::filesystem::remove_all(folder_);
  EXPECT_THAT(log.faults(), testing::IsEmpty());
}

void WorldTest::frames(int count, double seconds) {
  for (int i = 0; i < count; ++i) {
    std::atomic_ref(wallTime).store(wallTime + std::chrono::microseconds(std::llround(seconds * 1e6)));
    world_->step(seconds);
  }
}

void WorldTest::framesUntil(const std::function<bool()>& isSo, double seconds) {
  const auto end = std::chrono::steady_clock::now() + kPatience;
  while (!isSo()) {
    if (std::chrono::steady_clock::now() > end) throw Error("Timed out while waiting for a condition");
    frames(1, seconds);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
}

Ref<Object> WorldTest::make(std::string_view json) {
  return instantiate(*Template::read("test", parseJson(json, "test")));
}

void WorldTest::restart() {
  world_.reset();
  begin();
}

std::filesystem::path WorldTest::dataFolder() {
  if (folder_.empty()) {
    static int number = 0;
    folder_ = std::filesystem::temp_directory_path() / fmt::format("ostra-test-{}-{}", getpid(), ++number);
    std::filesystem::create_directories(folder_);
    service<Platform>().dataFolder = folder_;
  }
  return folder_;
}

}  // namespace Ostra
