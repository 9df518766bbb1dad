#pragma once

#include <string>

#include "canvas/TemplateBoundEvent.h"

namespace Ostra {

// Plays a sound when a toggle is switched on, or when a button is clicked. A button is any component with an event
// "onEnableClick".
class UISound : public Component {
public:
  enum class SoundType : int32_t {  // the enumerators are the names of sounds
    SOUND_NONE,
    SOUND_OPERATE_BUTTON_COMMON,
    SOUND_OPERATE_BUTTON_CONFIRM,
    SOUND_OPERATE_BUTTON_CANCEL,
    SOUND_OPERATE_BUTTON_BACK,
    SOUND_OPERATE_BUTTON_CLOSE,
    SOUND_OPERATE_BUTTON_SWITCH,
    SOUND_OPERATE_BUTTON_CAMPAIGN,
    SOUND_OPERATE_BUTTON_UPGRADE_LEVEL,
    SOUND_OPERATE_BUTTON_UPGRADE_STAR,
    SOUND_OPERATE_BUTTON_UPGRADE_AWAKE,
    SOUND_OPERATE_BUTTON_PRACTICE,
    SOUND_OPERATE_BUTTON_MANUFACTURE,
    SOUND_OPERATE_BUTTON_RECONSTRUCT,
    SOUND_OPERATE_BUTTON_RECRUIT,
    SOUND_OPERATE_BUTTON_SACRIFICE,
    SOUND_OPERATE_BUTTON_COLLECT_COIN,
    SOUND_OPERATE_BUTTON_COLLECT_GRAIN,
    SOUND_OPERATE_BUTTON_COMPOSE,
    SOUND_OPERATE_BUTTON_BUY,
    SOUND_OPERATE_BUTTON_SELL,
    SOUND_OPERATE_BUTTON_TYPE,
    SOUND_OPERATE_BUTTON_DIAMOND
  };
  SoundType m_type = SoundType::SOUND_NONE;

  static std::string GetAudioName(SoundType type);
  void Play();

  void onStart() override;

private:
  TemplateBoundEvent<>* enabledClick() const;
  void OnToggleValueChanged(bool on);
};

}  // namespace Ostra
