#pragma once

#include <atomic>
#include <ctime>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "app/Window.h"
#include "service/LocalService.h"
#include "world/World.h"

namespace Ostra::bench {

// The heroes that attack in benchmarks. They stay the same when the game gets new ones, so that results remain
// comparable.
inline const std::vector<std::string> kHeroes = {"Her_yunque", "Her_shizhu", "Her_liehuo", "Her_baizhi", "Her_zhuifeng",
    "Her_tiechui", "Her_hanshuang", "Her_xiaoman"};

// A client with its own local service, for benchmarks. It starts at the login window. step() runs a frame without
// drawing it, draw() draws it, and frame() measures both.
class BenchmarkedClient {
public:
  explicit BenchmarkedClient(const std::string& city);  // city: JSON that is merged into a new city

  void logIn();      // runs until the service has answered the login
  void enterCity();  // runs until the first picture of the city
  void step();
  void draw() { window_.drawIfDue(); }  // like a shown window, may skip the frame if there was no input
  double frame();  // runs and draws 45 frames; returns the median of their processor time, in seconds
  void stepUntil(const std::function<bool()>& isSo, const char* what);

  double processorTime() const;  // processor time of the client without the service, in seconds
  double longestFrame = 0;       // longest processor time of a step(), in seconds

  // Runs `work` in a separate process. Returns its results, followed by the process's peak memory in MB.
  static std::vector<double> inSeparateProcess(const std::function<std::vector<double>()>& work);

private:
  struct TemporaryFolder {  // contains the client's data and settings
    std::filesystem::path path;
    ~TemporaryFolder() { std::filesystem::remove_all(path); }
  };
  void stepWorld();

  const TemporaryFolder folder_;
  std::atomic<WallTime> now_;                 // time for the client and the service; advances with each step
  std::atomic<clockid_t> serviceClock_ = -1;  // processor clock of the service's thread
  LocalService service_;
  World world_;
  Window window_;
};

}  // namespace Ostra::bench
