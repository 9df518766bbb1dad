#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "sound/AudioClip.h"

struct Mix_Chunk;
typedef struct _Mix_Music Mix_Music;

namespace Ostra {

// Makes sounds heard, 64 at a time and one long piece of music, and knows nothing of what is playing by the game's
// clock. Without a device it plays to nobody.
class Mixer {
public:
  // One sound on its way. It may have ended, or never have been heard.
  struct Voice {
    int channel = -1;
    uint64_t number = 0;
  };

  Mixer();
  ~Mixer();
  Mixer(const Mixer&) = delete;

  Voice play(const std::shared_ptr<AudioClip>& clip, bool loops, float volume);
  void setVolume(Voice voice, float volume);
  void stop(Voice voice);

private:
  struct Decoded {
    std::weak_ptr<AudioClip> clip;
    std::shared_ptr<Mix_Chunk> chunk;
  };
  Mix_Chunk* decode(const std::shared_ptr<AudioClip>& clip);
  bool playMusic(const std::shared_ptr<AudioClip>& clip, bool loops);
  bool isOn(Voice voice) const;

  bool open_ = false;
  uint64_t lastNumber_ = 0;
  std::vector<uint64_t> numbers_;  // of the voice on each channel
  std::vector<Decoded> decoded_;
  std::shared_ptr<AudioClip> musicClip_;  // its bytes are read while it plays
  std::shared_ptr<Mix_Music> music_;
};

}  // namespace Ostra
