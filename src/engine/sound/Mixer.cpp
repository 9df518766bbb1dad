#include "sound/Mixer.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <algorithm>
#include <cmath>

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
  if (isThere && Mix_OpenAudio(MIX_DEFAULT_FREQUENCY, MIX_DEFAULT_FORMAT, 2, 1024) == 0) return true;
  SDL_QuitSubSystem(SDL_INIT_AUDIO);  // otherwise SDL would keep this driver, and the dummy driver couldn't be tried
  return false;
}

bool openAnyDevice() {
  if (openDevice()) return true;
  Log::info("No sound device: {}", SDL_GetError());
  SDL_setenv("SDL_AUDIODRIVER", "dummy", 1);
  return openDevice();
}

int level(float volume) { return static_cast<int>(std::lround(std::clamp(volume, 0.0f, 1.0f) * MIX_MAX_VOLUME)); }

SDL_RWops* reader(const AudioClip& clip) {
  return SDL_RWFromConstMem(clip.bytes.data(), static_cast<int>(clip.bytes.size()));
}

}  // namespace

Mixer::Mixer() : open_(openAnyDevice()), numbers_(kChannels + 1) {
  if (open_)
    Mix_AllocateChannels(kChannels);
  else
    Log::warning("There is no sound, because no audio device can be opened: {}", SDL_GetError());
}

Mixer::~Mixer() {
  music_ = nullptr;
  decoded_.clear();
  if (!open_) return;
  Mix_CloseAudio();
  SDL_QuitSubSystem(SDL_INIT_AUDIO);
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
  music_.reset(Mix_LoadMUS_RW(reader(*clip), 1), Mix_FreeMusic);
  musicClip_ = clip;
  if (music_ && Mix_PlayMusic(music_.get(), loops ? -1 : 0) == 0) return true;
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
  if (voice.channel >= 0) numbers_[static_cast<size_t>(voice.channel)] = voice.number;
  setVolume(voice, volume);
  return voice;
}

bool Mixer::isOn(Voice voice) const {
  return voice.channel >= 0 && numbers_[static_cast<size_t>(voice.channel)] == voice.number;
}

void Mixer::setVolume(Voice voice, float volume) {
  if (!isOn(voice)) return;
  if (voice.channel == kMusic)
    Mix_VolumeMusic(level(volume));
  else
    Mix_Volume(voice.channel, level(volume));
}

void Mixer::stop(Voice voice) {
  if (!isOn(voice)) return;
  if (voice.channel == kMusic)
    Mix_HaltMusic();
  else
    Mix_HaltChannel(voice.channel);
}

}  // namespace Ostra
