#include "fighters/UnitSound.h"

#include "abilities/Ability.h"
#include "assets/SoundManager.h"
#include "buildings/BuildingData.h"
#include "tables/ExcelData.h"
#include "tables/SoundTableItem.h"
#include "tables/TableHelper.h"
#include "tables/unitTableItem.h"

namespace Ostra::GameBattle {

using GameLib::KvUnit::Ability;
using GameLib::KvUnit::Unit;

namespace {

void play(const std::string& sound) { SoundManager::Instance().PlaySound(AssetType::Sound, sound); }

std::string nameOf(const Fighter& he) {
  if (he.BuildData) return he.BuildData->BuildingCodenameClient;
  const unitTableItem* const row =
      he.ObjType == BaseObject::Kind::Zabing ? ExcelData::GetunitDic().find(he.listID) : nullptr;
  return row ? std::string(row->ClientName) : he.listID;
}

}  // namespace

void UnitSound::Init() {
  const std::string name = nameOf(*fighter);
  sound_ = name.empty() ? nullptr : TableHelper::GetSoundByCodeName(name);
  if (sound_) fighter->AddUnitEvent("SkillEnter", {this, &UnitSound::OnSkillEnter});
}

void UnitSound::OnSkillEnter(Unit&, const ValueList& args) {
  const auto ability = args[0].as<std::shared_ptr<Ability>>();
  struct Heard {
    const std::shared_ptr<Ability>& of;
    TableText sound, voice;
  };
  for (const Heard& heard : {Heard{fighter->NormalATKAbility, sound_->CommonSkillSound, sound_->CommonSkillVoice},
           Heard{fighter->ActiveATKAbility, sound_->ActiveSkillSound, sound_->ActiveSkillVoice},
           Heard{fighter->PassiveATKAbility, sound_->PassiveSkillSound, sound_->PassiveSkillVoice}})
    if (ability && heard.of == ability) {
      play(heard.sound);
      SoundManager::Instance().PlayVoice(heard.voice);
      return;
    }
}

// Soldiers call for help in silence when they defend the field before the city.
void UnitSound::OnSummon() const {
  if (!sound_) return;
  const bool isPlayers = fighter->groupType == BaseObject::Camp::Self;
  if (isPlayers && fighter->ObjType == BaseObject::Kind::Hero) SoundManager::Instance().PlayVoice(sound_->SummonVoice);
  if (isPlayers || !fighter->isOutCity) play(sound_->SummonSound);
}

void UnitSound::OnStruck(Ref<Unit>, float) {
  if (sound_ && fighter->ObjType != BaseObject::Kind::Zabing) play(sound_->GetHitSound);
}

void UnitSound::OnDieEnter() {
  if (!sound_ || fighter->ObjType == BaseObject::Kind::Zabing) return;
  play(sound_->DeathSound);
  if (fighter->ObjType == BaseObject::Kind::Hero && fighter->groupType == BaseObject::Camp::Self)
    SoundManager::Instance().PlayVoice(sound_->DeathVoice);
}

const Described<UnitSound> kUnitSound = {};

}  // namespace Ostra::GameBattle
