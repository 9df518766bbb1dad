#include "sound/AudioSource.h"

#include <limits>

#include "world/Global.h"
#include "world/Log.h"

namespace Ostra {

void AudioSource::setVolume(float volume) {
  volume_ = volume;
  if (playing_) service<Mixer>().setVolume(playing_->voice, volume);
}

void AudioSource::play() {
  stop();
  if (!clip) return;
  if (!running())
    return Log::warning(
        "{} can't play '{}': the audio source is disabled or its object is inactive", path(), clip->name);
  const double end =
      loops ? std::numeric_limits<double>::infinity() : World::current().clock.exactUnscaledTime() + clip->length;
  playing_ = std::make_unique<PlayingSound>(end, service<Mixer>().play(clip, loops, volume_));
}

void AudioSource::stop() {
  if (playing_) service<Mixer>().stop(playing_->voice);
  playing_ = nullptr;
}

bool AudioSource::isPlaying() const {
  constexpr double kTolerance = 1e-6;
  return playing_ && World::current().clock.exactUnscaledTime() + kTolerance < playing_->end;
}

struct AudioSourceMembers {
  inline static const MemberTable<AudioSource> kAudioSource = {
      Members<&AudioSource::clip, &AudioSource::loops>{},
      {"volume", &AudioSource::volume_},
      {"Play", &AudioSource::play},
      {"Stop", &AudioSource::stop},
  };
};

}  // namespace Ostra
