#pragma once

#include <memory>
#include <string>
#include <vector>

#include "objects/Component.h"
#include "sound/AudioSource.h"

namespace Ostra {

// The audio sources of the game, one for music and several for short sounds. Each short sound plays only once at a
// time.
class AudioSourcePlayerScript : public Component {
public:
  Ref<Ostra::AudioSource> AudioSource;  // plays the music; belongs to a child object

  void Init();  // creates the audio sources for short sounds

  // Plays music. If this clip is already playing, it just continues.
  void PlayMusic(const std::shared_ptr<AudioClip>& clip, float volume, bool loop);
  void StopMusic();
  bool PlaySound(const std::shared_ptr<AudioClip>& clip, float volume);  // returns false if the clip is still playing
  void StopSound(const std::string& clipName);
  void SetMusicVolume(float volume);
  void SetSoundVolume(float volume);

private:
  // Returns the source that plays this clip; null: none does.
  Ref<Ostra::AudioSource> playing(const std::string& clipName) const;

  std::vector<Ref<Ostra::AudioSource>> sounds_;
};

}  // namespace Ostra
