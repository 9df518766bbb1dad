#pragma once

#include <cstddef>
#include <cstdint>
#include <string_view>

#include "values/Error.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

// Each fuzz test defines this function. It passes the bytes to the code under test. Any exception except Error is
// reported as a fault.
void tryBytes(std::string_view bytes);

}  // namespace Ostra

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  Ostra::Log::setPrinting(false);
  const Ostra::World world;
  try {
    Ostra::tryBytes({reinterpret_cast<const char*>(data), size});
  } catch (const Ostra::Error&) {
  }
  return 0;
}
