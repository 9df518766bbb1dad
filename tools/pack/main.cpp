#include <cstdio>

#include "Packing.h"
#include "world/Files.h"
#include "world/World.h"

int main(int argc, char** argv) {
  if (argc != 3) {
    fmt::print(stderr, "Usage: pack CONTENT PACKED\n");
    return 2;
  }
  const Ostra::World world;
  Packing packing{argv[1]};
  try {
    packTables(packing);
    packIcons(packing);
    packSounds(packing);
    packAssets(packing);
    for (const std::string& fault : packing.faults) fmt::print(stderr, "{}\n", fault);
    if (!packing.faults.empty()) {
      fmt::print(stderr, "{} faults: nothing was packed\n", packing.faults.size());
      return 1;
    }
    for (const auto& [place, content] : packing.files)
      Ostra::replaceFile(std::filesystem::path(argv[2]) / place, content);
  } catch (const std::exception& error) {
    fmt::print(stderr, "Packing {}: {}\n", argv[1], error.what());
    return 1;
  }
}
