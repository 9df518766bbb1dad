#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

#include "sound/AudioClip.h"

struct Mix_Chunk;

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
  static void smooth(void* mixer, uint8_t* bytes, int size);

  bool open_ = false;
  uint64_t lastNumber_ = 0;
  std::vector<uint64_t> numbers_;  // for each channel: the number of the voice that was last played there
  std::vector<DecodedClip> decoded_;
  std::shared_ptr<AudioClip> musicClip_;  // must exist until the music ends, because its bytes are read during playback
  std::shared_ptr<void> music_;           // a Mix_Music; the name of its struct depends on the version of SDL_mixer
  std::atomic<bool> jumps_ = false;       // the next output doesn't continue the last one, see smooth()
  std::array<int, 2> last_ = {};          // left and right end of the last output; used by the audio thread
};

}  // namespace Ostra
