#pragma once

#include <string>

#include "assets/AssetType.h"
#include "assets/AudioSourcePlayerScript.h"
#include "values/OrderedMap.h"

namespace Ostra {

namespace GameLib::KvUnit {

enum class UnitPosType { All, InCamera };  // heard always, or only while the unit is seen

}  // namespace GameLib::KvUnit

// Music, sounds and voices, as loud as the player wants them. An empty name or "-1" stands for none.
class SoundManager : public Component {
public:
  using UnitPosType = GameLib::KvUnit::UnitPosType;

  static SoundManager& Instance();  // the one of the scene; made when there is none
  Ref<AudioSourcePlayerScript> AudioSourcePool;

  void PlayMusic(const std::string& name, bool loop);
  void StopMusic();

  // Once; `loop` is of no effect. A sound that still plays isn't started again.
  void PlaySound(AssetType kind, const std::string& name, UnitPosType filter = UnitPosType::All,
      Ref<Component> unit = {}, bool loop = false);
  void StopSound(const std::string& clipName);

  // At most one every two seconds. False when it isn't heard.
  bool PlayVoice(
      const std::string& name, UnitPosType filter = UnitPosType::All, Ref<Component> unit = {}, bool loop = false);
  void StopVoive(const std::string& clipName) { StopSound(clipName); }

  void SetMusicVolume(float volume);
  void SetSoundVolume(float volume);

  // Objects for sounds of one's own, by name, until Clear.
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
  float voiceTime_ = -2;  // when the last one began
};

}  // namespace Ostra
