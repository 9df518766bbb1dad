#include <cstdio>

#include "Packing.h"
#include "world/World.h"

void Packing::fault(const std::string& what) {
  ++faults;
  fmt::print(stderr, "{}\n", what);
}

int main(int argc, char** argv) {
  if (argc != 3) {
    fmt::print(stderr, "Usage: pack CONTENT PACKED\n");
    return 2;
  }
  const Ostra::World world;
  Packing packing{argv[1], argv[2]};
  if (packing.faults) fmt::print(stderr, "{} faults: nothing was packed\n", packing.faults);
  return packing.faults ? 1 : 0;
}
