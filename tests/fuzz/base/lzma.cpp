#include "FuzzTarget.h"
#include "core/LzmaEncoder.h"

// Content that can be unpacked must stay the same after packing and unpacking.
void Ostra::tryBytes(std::string_view bytes) {
  using GenUtil::Util::LzmaEncoder;
  const auto content = LzmaEncoder::Decode(bytes);
  if (content && LzmaEncoder::Decode(LzmaEncoder::Encode(*content).value()) != content) __builtin_trap();
}
