#pragma once

#include <string>

namespace Ostra {

std::string processorName();

// What the machine reckons and draws with, as their makers call it.
struct HardwareInfo {
  std::string processor = processorName();
  std::string graphics;  // a window finds that out
};

}  // namespace Ostra
