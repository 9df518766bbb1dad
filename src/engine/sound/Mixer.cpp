#include "sound/Mixer.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>
#include <span>

#include "world/Log.h"

namespace Ostra {

namespace {

constexpr int kChannels = 64;
constexpr int kMusic = kChannels;   // the number that stands for the music; the sounds have the channels from 0 to 63
constexpr float kLongSeconds = 15;  // Longer clips are decoded during playback. They count as music.

bool openDevice() {
  if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) return false;
  // Opening a missing device takes long and writes to the terminal.
  const bool isThere = SDL_GetNumAudioDevices(0) != 0;
  if (isThere && Mix_OpenAudioDevice(MIX_DEFAULT_FREQUENCY, MIX_DEFAULT_FORMAT, 2, 1024, nullptr,
                     SDL_AUDIO_ALLOW_FREQUENCY_CHANGE) == 0)
    return true;
  SDL_QuitSubSystem(SDL_INIT_AUDIO);  // otherwise SDL would keep this driver, and the dummy driver couldn't be tried
  return false;
}

bool openAnyDevice() {
  if (openDevice()) return true;
  Log::info("No sound device: {}", SDL_GetError());
  SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
  return openDevice();
}

void setLevel(int channel, float volume) {
  const int level = static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME));
  if (channel == kMusic)
    Mix_VolumeMusic(level);
  else
    Mix_Volume(channel, level);
}

SDL_RWops* reader(const AudioClip& clip) {
  return SDL_RWFromConstMem(clip.bytes.data(), static_cast<int>(clip.bytes.size()));
}

}  // namespace

Mixer::Mixer() : open_(openAnyDevice()), numbers_(kChannels + 1) {
  if (open_) {
    Mix_AllocateChannels(kChannels);
    Mix_SetPostMix(&Mixer::smooth, this);
  } else {
    Log::warning("There is no sound, because no audio device can be opened: {}", SDL_GetError());
  }
}

Mixer::~Mixer() {
  music_ = nullptr;
  decoded_.clear();
  if (!open_) return;
  Mix_SetPostMix(nullptr, nullptr);  // otherwise SDL_mixer would call smooth() again when the next mixer opens a device
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

// Called on the audio thread with each piece of output. If a sound was cut off, the piece begins with a jump, which
// would be heard as a click. The jump becomes a slope as long as the piece, about 20 ms.
void Mixer::smooth(void* mixer, uint8_t* bytes, int size) {
  auto& [left, right] = static_cast<Mixer*>(mixer)->last_;
  const std::span samples(reinterpret_cast<int16_t*>(bytes), static_cast<size_t>(size) / sizeof(int16_t));
  const int count = static_cast<int>(samples.size());
  if (static_cast<Mixer*>(mixer)->jumps_.exchange(false)) {
    const int heights[] = {left - samples[0], right - samples[1]};
    for (int i = 0; i < count; ++i)
      samples[i] = static_cast<int16_t>(std::clamp(samples[i] + heights[i % 2] * (count - i) / count, -32768, 32767));
  }
  left = samples[count - 2];
  right = samples[count - 1];
}

Mix_Chunk* Mixer::decode(const std::shared_ptr<AudioClip>& clip) {
  std::erase_if(decoded_, [](const DecodedClip& each) { return each.clip.expired(); });
  for (const DecodedClip& each : decoded_)
    if (each.clip.lock() == clip) return each.chunk.get();
  const std::shared_ptr<Mix_Chunk> chunk(Mix_LoadWAV_RW(reader(*clip), 1), Mix_FreeChunk);
  decoded_.push_back({clip, chunk});
  if (!chunk) Log::errorOnce("Decoding the sound '{}': {}", clip->name, SDL_GetError());
  return chunk.get();
}

bool Mixer::playMusic(const std::shared_ptr<AudioClip>& clip, bool loops) {
  Mix_Music* const music = Mix_LoadMUS_RW(reader(*clip), 1);
  jumps_ = true;
  music_.reset(music, Mix_FreeMusic);  // cuts off the music that has played until now
  musicClip_ = clip;
  if (music && Mix_PlayMusic(music, loops ? -1 : 0) == 0) return true;
  Log::errorOnce("Playing the music '{}': {}", clip->name, SDL_GetError());
  return false;
}

Mixer::Voice Mixer::play(const std::shared_ptr<AudioClip>& clip, bool loops, float volume) {
  if (!open_) return {};
  Voice voice{-1, ++lastNumber_};
  if (clip->length > kLongSeconds) {
    if (playMusic(clip, loops)) voice.channel = kMusic;
  } else if (Mix_Chunk* chunk = decode(clip)) {
    voice.channel = Mix_PlayChannel(-1, chunk, loops ? -1 : 0);
  }
  if (voice.channel < 0) return voice;
  numbers_[static_cast<size_t>(voice.channel)] = voice.number;
  setLevel(voice.channel, volume);
  return voice;
}

bool Mixer::isOn(Voice voice) const {
  return voice.channel >= 0 && numbers_[static_cast<size_t>(voice.channel)] == voice.number &&
         (voice.channel == kMusic ? Mix_PlayingMusic() : Mix_Playing(voice.channel));
}

void Mixer::setVolume(Voice voice, float volume) {
  if (!isOn(voice)) return;
  jumps_ = true;
  setLevel(voice.channel, volume);
}

void Mixer::stop(Voice voice) {
  if (!isOn(voice)) return;
  jumps_ = true;
  if (voice.channel == kMusic)
    Mix_HaltMusic();
  else
    Mix_HaltChannel(voice.channel);
}

}  // namespace Ostra
