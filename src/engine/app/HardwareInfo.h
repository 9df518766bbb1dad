#pragma once

#include <string>

namespace Ostra {

std::string processorName();

// The names of the processor and the graphics card.
struct HardwareInfo {
  std::string processor = processorName();
  std::string graphics;  // name of the graphics card; the window sets it at start
};

}  // namespace Ostra
