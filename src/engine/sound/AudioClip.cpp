#include "sound/AudioClip.h"

#include <SDL_audio.h>
#include <vorbis/vorbisfile.h>

#include <cstring>

#include "values/Error.h"

namespace Ostra {

namespace {

float oggLength(const std::string& bytes) {
  struct MemoryFile {
    const std::string& bytes;
    size_t place = 0;
  } source{bytes};
  ov_callbacks callbacks = {};
  callbacks.read_func = [](void* to, size_t size, size_t count, void* from) {
    auto& source = *static_cast<MemoryFile*>(from);
    const size_t taken = std::min(size * count, source.bytes.size() - source.place);
    std::memcpy(to, source.bytes.data() + source.place, taken);
    source.place += taken;
    return taken / size;
  };
  callbacks.seek_func = [](void* in, ogg_int64_t offset, int whence) {
    auto& source = *static_cast<MemoryFile*>(in);
    const auto end = static_cast<ogg_int64_t>(source.bytes.size());
    const ogg_int64_t place = offset + (whence == SEEK_SET      ? 0
                                           : whence == SEEK_CUR ? static_cast<ogg_int64_t>(source.place)
                                                                : end);
    if (place < 0 || place > end) return -1;
    source.place = static_cast<size_t>(place);
    return 0;
  };
  callbacks.tell_func = [](void* in) { return static_cast<long>(static_cast<MemoryFile*>(in)->place); };

  OggVorbis_File file;
  if (ov_open_callbacks(&source, &file, nullptr, 0, callbacks) != 0) throw Error("it isn't an Ogg Vorbis file");
  const double seconds = ov_time_total(&file, -1);
  ov_clear(&file);
  return static_cast<float>(seconds);
}

float wavLength(const std::string& bytes) {
  SDL_AudioSpec format;
  uint8_t* samples = nullptr;
  uint32_t size = 0;
  if (!SDL_LoadWAV_RW(SDL_RWFromConstMem(bytes.data(), static_cast<int>(bytes.size())), 1, &format, &samples, &size))
    throw Error("{}", SDL_GetError());
  SDL_FreeWAV(samples);
  const double second = SDL_AUDIO_BITSIZE(format.format) / 8.0 * format.freq * format.channels;
  return static_cast<float>(size / second);
}

std::shared_ptr<Asset> readSound(const std::string& path, const std::string& bytes) {
  auto clip = std::make_shared<AudioClip>();
  clip->length = path.ends_with(".wav") ? wavLength(bytes) : oggLength(bytes);
  if (!(clip->length > 0)) throw Error("it contains no sound");
  clip->bytes = bytes;
  return clip;
}

}  // namespace

const AssetKindInfo kSounds = AssetKindInfo::of<AudioClip>({".ogg", ".wav"}, readSound);

}  // namespace Ostra
