#pragma once

#include <fmt/format.h>

#include <cstdio>
#include <filesystem>
#include <map>
#include <string>

// Turns content/, as people edit it, into the files that the client reads. A faulty file is refused: every fault is
// printed with its place, and nothing at all is written.
struct Packing {
  std::filesystem::path content;
  std::map<std::filesystem::path, std::string> files;  // what will be written, by its place below the packed folder
  int faults = 0;

  void fault(const std::string& what) {
    ++faults;
    fmt::print(stderr, "{}\n", what);
  }
};

// One function for each kind of content, called by main() in this order.
void packTables(Packing& packing);
void packIcons(Packing& packing);
void packSounds(Packing& packing);
void packAssets(Packing& packing);  // and what the others made for GameAssets/
