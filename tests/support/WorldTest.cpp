#include "WorldTest.h"

#include <unistd.h>

#include "app/Platform.h"
#include "world/Global.h"

namespace Ostra {

LogRecord::LogRecord() {
  Log::setPrinting(false);
  listening_ = Log::listen(Log::From::AnyThread, [this, mutex = std::make_shared<std::mutex>()](const LogLine& line) {
    const std::scoped_lock lock(*mutex);
    lines_.push_back(line);
  });
}

LogRecord::~LogRecord() { Log::setPrinting(true); }

bool LogRecord::take(std::string_view part) {
  const auto found = std::find_if(
      lines_.begin(), lines_.end(), [&](const LogLine& line) { return line.text.find(part) != std::string::npos; });
  if (found == lines_.end()) return false;
  lines_.erase(found);
  return true;
}

std::vector<std::string> LogRecord::faults() const {
  std::vector<std::string> faults;
  for (const LogLine& line : lines_)
    if (line.kind != LogKind::Log) faults.push_back(line.text);
  return faults;
}

WorldTest::WorldTest() { begin(); }

void WorldTest::begin() {
  world_ = std::make_unique<World>();
  world_->clock.wallClock = [this] { return wallTime; };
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
    wallTime += std::chrono::microseconds(std::llround(seconds * 1e6));
    world_->step(seconds);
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
