#include "assets/UISound.h"

#include "assets/SoundManager.h"
#include "canvas/Toggle.h"
#include "core/Reflection.h"

namespace Ostra {

std::string UISound::GetAudioName(SoundType type) { return EnumHelper::GetName(type); }

void UISound::onStart() {
  if (TemplateBoundEvent<>* click = enabledClick())
    *click += {this, &UISound::Play};
  else if (const Ref<Toggle> toggle = component<Toggle>())
    toggle->onValueChanged += {this, &UISound::OnToggleValueChanged};
}

// Searches for the event by name. The class GameButton can't be used here, because assets must not depend on ui.
TemplateBoundEvent<>* UISound::enabledClick() const {
  for (const Ref<Component>& each : object().components<Component>()) {
    const Member* event = each->type().field("onEnableClick");
    if (event && &event->type() == &typeOf<TemplateBoundEvent<>>())
      return static_cast<TemplateBoundEvent<>*>(each->type().find(dynamic_cast<void*>(each.get()), *event));
  }
  return nullptr;
}

void UISound::Play() {
  if (m_type != SoundType::SOUND_NONE) SoundManager::Instance().PlaySound(AssetType::Sound, GetAudioName(m_type));
}

void UISound::OnToggleValueChanged(bool on) {
  if (on) Play();
}

using enum UISound::SoundType;
const EnumTable<UISound::SoundType> kSoundType =
    Members<SOUND_NONE, SOUND_OPERATE_BUTTON_COMMON, SOUND_OPERATE_BUTTON_CONFIRM, SOUND_OPERATE_BUTTON_CANCEL,
        SOUND_OPERATE_BUTTON_BACK, SOUND_OPERATE_BUTTON_CLOSE, SOUND_OPERATE_BUTTON_SWITCH,
        SOUND_OPERATE_BUTTON_CAMPAIGN, SOUND_OPERATE_BUTTON_UPGRADE_LEVEL, SOUND_OPERATE_BUTTON_UPGRADE_STAR,
        SOUND_OPERATE_BUTTON_UPGRADE_AWAKE, SOUND_OPERATE_BUTTON_PRACTICE, SOUND_OPERATE_BUTTON_MANUFACTURE,
        SOUND_OPERATE_BUTTON_RECONSTRUCT, SOUND_OPERATE_BUTTON_RECRUIT, SOUND_OPERATE_BUTTON_SACRIFICE,
        SOUND_OPERATE_BUTTON_COLLECT_COIN, SOUND_OPERATE_BUTTON_COLLECT_GRAIN, SOUND_OPERATE_BUTTON_COMPOSE,
        SOUND_OPERATE_BUTTON_BUY, SOUND_OPERATE_BUTTON_SELL, SOUND_OPERATE_BUTTON_TYPE, SOUND_OPERATE_BUTTON_DIAMOND>{};
const MemberTable<UISound> kUISound = Members<&UISound::m_type, &UISound::Play>{};

}  // namespace Ostra
