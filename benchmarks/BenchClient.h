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

// The heroes of all benchmarks. They stay the same when the game gets new ones, so that results remain comparable.
inline const std::vector<std::string> kHeroes = {"Her_yunque", "Her_shizhu", "Her_liehuo", "Her_baizhi", "Her_zhuifeng",
    "Her_tiechui", "Her_hanshuang", "Her_xiaoman"};

// A player's client, from the login window on, beside a service of its own. Frames are stepped, not drawn: that is the
// work of a graphics card.
class BenchClient {
public:
  explicit BenchClient(const std::string& city);  // what is laid over a new one

  void logIn();      // up to the moment when the game server has the city's answer ready
  void enterCity();  // up to its first picture
  void step();
  void draw() { window_.drawIfDue(); }  // by the processor
  double frame();                       // seconds of processor time for one that is drawn, as most are
  void stepUntil(const std::function<bool()>& isSo, const char* what);

  double processorTime() const;  // seconds, of the client alone
  double longestFrame = 0;       // seconds of processor time

  // In a process of its own: what it gives, and behind that the most memory that it took, in MB.
  static std::vector<double> apart(const std::function<std::vector<double>()>& work);

private:
  struct Folder {  // what the client keeps
    std::filesystem::path path;
    ~Folder() { std::filesystem::remove_all(path); }
  };
  void stepWorld();

  const Folder folder_;
  std::atomic<WallTime> now_;                 // goes as fast as frames are stepped, for the client and for the service
  std::atomic<clockid_t> serviceClock_ = -1;  // of its thread
  LocalService service_;
  World world_;
  Window window_;
};

}  // namespace Ostra::bench
