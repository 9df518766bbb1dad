#pragma once

#include <fmt/format.h>

#include <filesystem>
#include <string>

// Turns content/, as people edit it, into the files that the client reads. A faulty file is refused: every fault is
// printed with its place, and the run fails.
struct Packing {
  std::filesystem::path content;
  std::filesystem::path packed;
  int faults = 0;

  void fault(const std::string& what);
};

// One function for each kind of content, called by main() in this order.
