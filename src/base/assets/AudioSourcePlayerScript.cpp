#include "assets/AudioSourcePlayerScript.h"

#include <cmath>

#include "core/CoolTimeManager.h"
#include "core/WEFTHelper.h"

namespace Ostra {

namespace {

constexpr int kSources = 50;

}  // namespace

void AudioSourcePlayerScript::Init() {
  for (int i = 1; i <= kSources; ++i) {
    const Ref<Object> copy = WEFTHelper::AddChild(object(), AudioSource->object());
    copy->name = fmt::format("{}{}", AudioSource->object().name, i);
    allAudioSource_.push_back(copy->component<Ostra::AudioSource>());
  }
  audioSourceQueue_ = allAudioSource_;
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

bool AudioSourcePlayerScript::PlaySound(const std::shared_ptr<AudioClip>& clip, float volume) {
  if (playingAudioSourceDic_.contains(clip->name)) return false;
  if (audioSourceQueue_.empty()) throw Error("Playing '{}': all {} sources are busy", clip->name, kSources);
  const Ref<Ostra::AudioSource> source = audioSourceQueue_.front();
  audioSourceQueue_.erase(audioSourceQueue_.begin());

  constexpr float kSofter = 0.4f;  // each, by those that it joins: together they don't drown the music
  source->setVolume(volume / std::sqrt(1 + kSofter * static_cast<float>(playingAudioSourceDic_.size())));
  source->clip = clip;
  source->play();
  playingAudioSourceDic_[clip->name] = source;
  const Ref<AudioSourcePlayerScript> self = this;
  CoolTimeManager::Instance().AddCoolTimeEvent(clip->length, [self, source, name = clip->name] {
    if (self) self->end(source, name);
  });
  return true;
}

// The clip may have been stopped, and play again on another source by now.
void AudioSourcePlayerScript::end(Ref<Ostra::AudioSource> source, const std::string& clipName) {
  source->stop();
  source->clip = nullptr;
  const auto playing = playingAudioSourceDic_.find(clipName);
  if (playing != playingAudioSourceDic_.end() && playing->second == source) playingAudioSourceDic_.erase(playing);
  audioSourceQueue_.push_back(source);
}

// Its source is free again when the clip would have ended.
void AudioSourcePlayerScript::StopSound(const std::string& clipName) {
  if (const auto playing = playingAudioSourceDic_.extract(clipName)) playing.mapped()->stop();
}

void AudioSourcePlayerScript::SetMusicVolume(float volume) { AudioSource->setVolume(volume); }

void AudioSourcePlayerScript::SetSoundVolume(float volume) {
  for (const Ref<Ostra::AudioSource>& source : allAudioSource_) source->setVolume(volume);
}

const Described<AudioSourcePlayerScript> kAudioSourcePlayerScript = Members<&AudioSourcePlayerScript::AudioSource>{};

}  // namespace Ostra
