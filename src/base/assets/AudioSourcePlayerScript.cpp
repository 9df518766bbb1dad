#include "assets/AudioSourcePlayerScript.h"

#include <algorithm>

#include "core/WEFTHelper.h"

namespace Ostra {

namespace {

constexpr int kSources = 50;

}  // namespace

void AudioSourcePlayerScript::Init() {
  for (int i = 1; i <= kSources; ++i) {
    const Ref<Object> copy = WEFTHelper::AddChild(object(), AudioSource->object());
    copy->name = fmt::format("{}{}", AudioSource->object().name, i);
    sounds_.push_back(copy->component<Ostra::AudioSource>());
  }
}

void AudioSourcePlayerScript::PlayMusic(const std::shared_ptr<AudioClip>& clip, float volume, bool loop) {
  if (AudioSource->clip == clip && AudioSource->isPlaying()) return;
  AudioSource->stop();
  AudioSource->loops = loop;
  AudioSource->setVolume(volume);
  AudioSource->clip = clip;
  AudioSource->play();
}

void AudioSourcePlayerScript::StopMusic() {
  AudioSource->stop();
  AudioSource->clip = nullptr;
}

Ref<Ostra::AudioSource> AudioSourcePlayerScript::playing(const std::string& clipName) const {
  const auto found = std::ranges::find_if(sounds_,
      [&](const Ref<Ostra::AudioSource>& source) { return source->isPlaying() && source->clip->name == clipName; });
  return found == sounds_.end() ? nullptr : *found;
}

bool AudioSourcePlayerScript::PlaySound(const std::shared_ptr<AudioClip>& clip, float volume) {
  if (playing(clip->name)) return false;
  const auto isPlaying = [](const Ref<Ostra::AudioSource>& source) { return source->isPlaying(); };
  const auto free = std::ranges::find_if_not(sounds_, isPlaying);
  if (free == sounds_.end()) throw Error("Playing '{}': all {} sources are busy", clip->name, kSources);
  const Ref<Ostra::AudioSource> source = *free;
  source->setVolume(volume);
  source->clip = clip;
  source->play();
  return true;
}

void AudioSourcePlayerScript::StopSound(const std::string& clipName) {
  if (const Ref<Ostra::AudioSource> source = playing(clipName)) source->stop();
}

void AudioSourcePlayerScript::SetMusicVolume(float volume) { AudioSource->setVolume(volume); }

void AudioSourcePlayerScript::SetSoundVolume(float volume) {
  for (const Ref<Ostra::AudioSource>& source : sounds_) source->setVolume(volume);
}

const MemberTable<AudioSourcePlayerScript> kAudioSourcePlayerScript = Members<&AudioSourcePlayerScript::AudioSource>{};

}  // namespace Ostra
