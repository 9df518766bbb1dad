#include "assets/SoundManager.h"

#include "assets/AssetManager.h"
#include "core/ClientData.h"
#include "core/OstraUtil.h"
#include "core/Persistent.h"

namespace Ostra {

namespace {

constexpr float kVoiceTime = 2;  // minimum seconds of game time between the starts of two voices

Global<Ref<SoundManager>> instance;

}  // namespace

SoundManager& SoundManager::Instance() {
  return persistent(*instance, [] {
    Ref<SoundManager> found = findComponent<SoundManager>();
    if (!found) {
      found = makeObject("SoundManager")->add<SoundManager>();
      keepAcrossScenes(found->object());
    }
    found->updateMusicVolume();
    found->updateSoundVolume();
    GameData::ClientData& settings = GameData::ClientData::Instance();
    settings.OnMusicMuteChange += {found.get(), &SoundManager::updateMusicVolume};
    settings.OnMusicVolumeChange += {found.get(), &SoundManager::updateMusicVolume};
    settings.OnSoundMuteChange += {found.get(), &SoundManager::updateSoundVolume};
    settings.OnSoundVolumeChange += {found.get(), &SoundManager::updateSoundVolume};
    return found;
  });
}

void SoundManager::onCreated() {
  soundRoot_ = makeObject("SoundManager", object());
  if (!AudioSourcePool) {  // no template has set this field
    AudioSourcePool = object().add<AudioSourcePlayerScript>();
    AudioSourcePool->AudioSource = makeObject("AudioSource", object())->add<AudioSource>();
  }
  AudioSourcePool->Init();
}

void SoundManager::updateMusicVolume() {
  const GameData::ClientData& settings = GameData::ClientData::Instance();
  SetMusicVolume(settings.MusicIsMute() ? 0 : settings.MusicVolume());
}

void SoundManager::updateSoundVolume() {
  const GameData::ClientData& settings = GameData::ClientData::Instance();
  SetSoundVolume(settings.SoundIsMute() ? 0 : settings.SoundVolume());
}

void SoundManager::SetMusicVolume(float volume) {
  musicVolume_ = volume;
  AudioSourcePool->SetMusicVolume(volume);
}

void SoundManager::SetSoundVolume(float volume) {
  soundVolume_ = volume;
  AudioSourcePool->SetSoundVolume(volume);
}

void SoundManager::PlayMusic(const std::string& name, bool loop) {
  playSound(AssetType::Music, name, musicVolume_, loop);
}

void SoundManager::StopMusic() {
  if (AudioSourcePool) AudioSourcePool->StopMusic();  // the audio sources may already be destroyed while the game ends
}

bool SoundManager::isHeard(const std::string& name, UnitPosType filter, Ref<Component> unit) const {
  if (isNoAsset(name)) return false;
  return filter == UnitPosType::All || (unit && OstraUtil::IsSeenByCamera3D(unit->transform().position()));
}

void SoundManager::PlaySound(AssetType kind, const std::string& name, UnitPosType filter, Ref<Component> unit, bool) {
  if (isHeard(name, filter, unit)) playSound(kind, name, soundVolume_, true);
}

void SoundManager::StopSound(const std::string& clipName) { AudioSourcePool->StopSound(clipName); }

bool SoundManager::PlayVoice(const std::string& name, UnitPosType filter, Ref<Component> unit, bool) {
  const float now = World::current().clock.time();
  if (!isHeard(name, filter, unit) || now - voiceTime_ <= kVoiceTime) return false;
  if (!playSound(AssetType::Voice, name, soundVolume_, true)) return false;
  voiceTime_ = now;
  return true;
}

bool SoundManager::playSound(AssetType kind, const std::string& name, float volume, bool loop) {
  if (isNoAsset(name)) return false;
  try {
    const auto clip = AssetManager::Instance().GetAssetItem<AudioClip>(kind, name);
    if (!clip) {
      EventHelper::DoException("未知的音乐资源:{}", name);
      return false;
    }
    if (kind != AssetType::Music) return AudioSourcePool->PlaySound(clip, volume);
    AudioSourcePool->PlayMusic(clip, volume, loop);
    return true;
  } catch (const std::exception& error) {
    Log::error("{}", error.what());
    return false;
  }
}

Ref<Object> SoundManager::GetSoundEffectObj(const std::string& name) {
  Ref<Object>& held = soundEffectObjs_[name];
  if (!held) held = makeObject(name, soundRoot_);
  return held;
}

void SoundManager::Clear() {
  for (const auto& [name, held] : std::exchange(soundEffectObjs_, {}))
    if (held) destroy(held);
}

using GameLib::KvUnit::UnitPosType;
const EnumTable<UnitPosType> kUnitPosType = Members<UnitPosType::All, UnitPosType::InCamera>{};

// Scripts call these functions like this: native.SoundManager.Instance():PlayVoice("VOICE_yunque_recruit")
const MemberTable<SoundManager> kSoundManager = {
    Members<&SoundManager::Instance, &SoundManager::AudioSourcePool, &SoundManager::PlayMusic, &SoundManager::StopMusic,
        &SoundManager::PlaySound, &SoundManager::StopSound, &SoundManager::PlayVoice, &SoundManager::StopVoive,
        &SoundManager::SetMusicVolume, &SoundManager::SetSoundVolume, &SoundManager::GetSoundEffectObj,
        &SoundManager::Clear>{},
    {"PlaySound", +[](SoundManager& sounds, std::string name) { sounds.PlaySound(AssetType::Sound, name); }},
    {"PlayVoice", +[](SoundManager& sounds, std::string name) { return sounds.PlayVoice(name); }},
};

}  // namespace Ostra
