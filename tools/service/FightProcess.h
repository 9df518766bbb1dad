#pragma once

#include <filesystem>
#include <mutex>

#include "values/Json.h"

namespace Ostra {

// Raids that nobody leads are played in a program of their own, since the service knows no more of battles than their
// results.
class FightProcess {
public:
  FightProcess(std::filesystem::path program, std::filesystem::path package)
      : program_(std::move(program)), package_(std::move(package)) {}
  ~FightProcess() { end(); }

  // What its client would have told. Takes some seconds; one at a time. Throws when it fails.
  JsonArray play(const JsonObject& match);
  void end();  // the one that is under way, from any thread

private:
  const std::filesystem::path program_, package_;
  std::mutex mutex_;
  int process_ = 0;  // none: 0
  bool isOver_ = false;
};

}  // namespace Ostra
