#pragma once

#include <memory>
#include <string>
#include <vector>

#include "objects/Component.h"
#include "sound/AudioSource.h"

namespace Ostra {

// The sources of all sounds: one for music, and copies of it for short sounds, each of which plays only once at a time.
class AudioSourcePlayerScript : public Component {
public:
  Ref<Ostra::AudioSource> AudioSource;  // of the music, on a child

  void Init();  // makes the copies

  void PlayMusic(const std::shared_ptr<AudioClip>& clip, float volume, bool loop);  // goes on when it plays already
  void StopMusic();
  bool PlaySound(const std::shared_ptr<AudioClip>& clip, float volume);  // false: it is still playing
  void StopSound(const std::string& clipName);
  void SetMusicVolume(float volume);
  void SetSoundVolume(float volume);

private:
  Ref<Ostra::AudioSource> playing(const std::string& clipName) const;  // null: it isn't heard now

  std::vector<Ref<Ostra::AudioSource>> sounds_;
};

}  // namespace Ostra
