#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "sound/AudioClip.h"

struct Mix_Chunk;
typedef struct _Mix_Music Mix_Music;

namespace Ostra {

// Outputs up to 64 sounds and one piece of music. It doesn't use the game's clock. Without a sound device nothing is
// heard, and everything else works in the same way.
class Mixer {
public:
  // Identifies a sound that was started. The sound may have ended, or starting it may have failed.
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
  struct DecodedClip {
    std::weak_ptr<AudioClip> clip;
    std::shared_ptr<Mix_Chunk> chunk;
  };
  Mix_Chunk* decode(const std::shared_ptr<AudioClip>& clip);
  bool playMusic(const std::shared_ptr<AudioClip>& clip, bool loops);
  bool isOn(Voice voice) const;

  bool open_ = false;
  uint64_t lastNumber_ = 0;
  std::vector<uint64_t> numbers_;  // for each channel: the number of the voice that was last played there
  std::vector<DecodedClip> decoded_;
  std::shared_ptr<AudioClip> musicClip_;  // must exist until the music ends, because its bytes are read during playback
  std::shared_ptr<Mix_Music> music_;
};

}  // namespace Ostra
