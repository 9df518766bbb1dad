#pragma once

#include <string>

#include "resources/Asset.h"

namespace Ostra {

// A sound file, Ogg or WAV. The mixer decodes it when it is played.
class AudioClip : public Asset {
public:
  std::string bytes;
  float length = 0;  // seconds
};

}  // namespace Ostra
