#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

// Returns a WAV file with a quiet hum, in 8-bit mono at 8000 Hz.
inline std::string wav(double seconds) {
  const auto count = static_cast<uint32_t>(seconds * 8000);
  std::string bytes;
  const auto add = [&](uint32_t number, size_t size) {
    for (size_t i = 0; i < size; ++i) bytes += static_cast<char>(number >> 8 * i);
  };
  bytes += "RIFF", add(36 + count, 4), bytes += "WAVEfmt ", add(16, 4);
  add(1, 2), add(1, 2), add(8000, 4), add(8000, 4), add(1, 2), add(8, 2);
  bytes += "data", add(count, 4);
  for (uint32_t i = 0; i < count; ++i) bytes += static_cast<char>(128 + i % 16);
  return bytes;
}

}  // namespace Ostra
