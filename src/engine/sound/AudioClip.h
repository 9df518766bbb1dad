#pragma once

#include <string>

#include "resources/Asset.h"

namespace Ostra {

// A sound file, Ogg or WAV. It is decoded when it is played for the first time.
class AudioClip : public Asset {
public:
  std::string bytes;
  float length = 0;  // seconds
};

}  // namespace Ostra
