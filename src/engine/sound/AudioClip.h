#pragma once

#include <string>

#include "resources/Asset.h"

namespace Ostra {

// A sound as its file has it, Ogg or WAV. It is decoded when it is first heard.
class AudioClip : public Asset {
public:
  std::string bytes;
  float length = 0;  // seconds
};

}  // namespace Ostra
