#pragma once

#include <memory>

#include "objects/Component.h"
#include "sound/AudioClip.h"
#include "sound/Mixer.h"

namespace Ostra {

// Plays one clip at a time. Whether it plays follows from the clip's length and the engine's unscaled clock, with a
// sound device as without one.
class AudioSource : public Component {
public:
  std::shared_ptr<AudioClip> clip;
  bool loops = false;  // from the next play() on

  float volume() const { return volume_; }
  void setVolume(float volume);  // 0 to 1, heard at once

  void play();  // from the beginning
  void stop();
  bool isPlaying() const;

  void onDisabled() override { stop(); }
  void onFieldSet() override { setVolume(volume_); }

private:
  friend struct AudioSourceMembers;
  struct Playing {
    double end = 0;
    Mixer::Voice voice;
  };
  float volume_ = 1;
  std::unique_ptr<Playing> playing_;
};

}  // namespace Ostra
