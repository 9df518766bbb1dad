#pragma once

#include <memory>

#include "objects/Component.h"
#include "sound/AudioClip.h"
#include "sound/Mixer.h"

namespace Ostra {

// Plays one clip at a time. Whether it is playing depends on the clip's length and the unscaled clock, so it is the
// same with and without a sound device.
class AudioSource : public Component {
public:
  std::shared_ptr<AudioClip> clip;
  bool loops = false;  // takes effect with the next play()

  float volume() const { return volume_; }
  void setVolume(float volume);  // 0 to 1, takes effect at once

  void play();  // from the start
  void stop();
  bool isPlaying() const;

  void onDisabled() override { stop(); }
  void onFieldSet() override { setVolume(volume_); }

private:
  friend struct AudioSourceMembers;
  struct PlayingSound {
    double end = 0;  // when the sound ends, by the unscaled clock; infinity if it loops
    Mixer::Voice voice;
  };
  float volume_ = 1;
  std::unique_ptr<PlayingSound> playing_;
};

}  // namespace Ostra
