#pragma once

#include <filesystem>
#include <mutex>

#include "values/Json.h"

namespace Ostra {

// Simulates the raids of bots in a separate process, the program `fight`: the service itself has no battle code.
class RaidSimulatorProcess {
public:
  RaidSimulatorProcess(std::filesystem::path program, std::filesystem::path package)
      : program_(std::move(program)), package_(std::move(package)) {}
  ~RaidSimulatorProcess() { end(); }

  // Simulates the raid and returns the log that a client would have sent. Takes seconds to minutes. Call it for one
  // raid at a time. Throws if the process fails.
  JsonArray play(const JsonObject& match);
  void end();  // kills the running process and prevents new ones; can be called from any thread

private:
  const std::filesystem::path program_, package_;
  std::mutex mutex_;
  int process_ = 0;  // id of the process; 0: none
  bool isOver_ = false;
};

}  // namespace Ostra
