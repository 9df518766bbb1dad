#include "abilities/UnitSound.h"

#include "abilities/Ability.h"
#include "assets/SoundManager.h"
#include "tables/SoundTableItem.h"

namespace Ostra {

using GameLib::KvUnit::Ability;
using GameLib::KvUnit::Unit;

void UnitSound::Init(Ref<Unit> unit, const SoundTableItem* sound) {
  Clear();
  unit_ = unit;
  sound_ = sound;
  if (unit && sound) unit->AddUnitEvent("SkillEnter", {this, &UnitSound::OnSkillEnter});
}

void UnitSound::Clear() {
  if (unit_ && sound_) unit_->RemoveUnitEvent("SkillEnter", {this, &UnitSound::OnSkillEnter});
  unit_ = nullptr;
  sound_ = nullptr;
}

// If a hero has all skills, its second ability is the active skill, and the third one the passive skill.
void UnitSound::OnSkillEnter(Unit& unit, const ValueList& args) {
  if (!sound_) return;
  const auto ability = args[0].as<std::shared_ptr<Ability>>();
  const auto& all = unit.Abilitys();
  const auto play = [](const TableText& sound, const TableText& voice) {
    SoundManager::Instance().PlaySound(AssetType::Sound, sound);
    SoundManager::Instance().PlayVoice(voice);
  };
  if (ability == unit.NormalATKAbility)
    play(sound_->CommonSkillSound, sound_->CommonSkillVoice);
  else if (all.size() >= 2 && ability == all[1])
    play(sound_->ActiveSkillSound, sound_->ActiveSkillVoice);
  else if (all.size() >= 3 && ability == all[2])
    play(sound_->PassiveSkillSound, sound_->PassiveSkillVoice);
}

const MemberTable<UnitSound> kUnitSound = {};

}  // namespace Ostra
