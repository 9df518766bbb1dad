#pragma once

#include <string>

#include "assets/AssetType.h"
#include "assets/AudioSourcePlayerScript.h"
#include "values/OrderedMap.h"

namespace Ostra {

namespace GameLib::KvUnit {

enum class UnitPosType { All, InCamera };  // InCamera: only played if the unit is on the screen at that moment

}  // namespace GameLib::KvUnit

// Plays music, sounds and voices at the player's volume. An empty name or "-1" means that there is no sound.
class SoundManager : public Component {
public:
  using UnitPosType = GameLib::KvUnit::UnitPosType;

  static SoundManager& Instance();  // created at the first call, unless the scene contains one
  Ref<AudioSourcePlayerScript> AudioSourcePool;

  void PlayMusic(const std::string& name, bool loop);
  void StopMusic();

  // Plays a sound once; `loop` has no effect. Has no effect if the sound is still playing.
  void PlaySound(AssetType kind, const std::string& name, UnitPosType filter = UnitPosType::All,
      Ref<Component> unit = {}, bool loop = false);
  void StopSound(const std::string& clipName);

  // Plays at most one voice every two seconds; `loop` has no effect. Returns false if the voice isn't played.
  bool PlayVoice(
      const std::string& name, UnitPosType filter = UnitPosType::All, Ref<Component> unit = {}, bool loop = false);
  void StopVoive(const std::string& clipName) { StopSound(clipName); }

  void SetMusicVolume(float volume);
  void SetSoundVolume(float volume);

  // Returns an object for additional sounds, by name. It exists until Clear().
  Ref<Object> GetSoundEffectObj(const std::string& name);
  void Clear();

  void onCreated() override;

private:
  void updateMusicVolume();
  void updateSoundVolume();
  bool isHeard(const std::string& name, UnitPosType filter, Ref<Component> unit) const;
  bool playSound(AssetType kind, const std::string& name, float volume, bool loop);

  Ref<Object> soundRoot_;
  OrderedMap<std::string, Ref<Object>> soundEffectObjs_;
  float musicVolume_ = 1, soundVolume_ = 1;
  float voiceTime_ = -2;  // time at which the last voice started
};

}  // namespace Ostra
