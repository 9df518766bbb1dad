#include "fighters/FighterSounds.h"

#include "abilities/UnitSound.h"
#include "assets/SoundManager.h"
#include "buildings/BuildingData.h"
#include "tables/ExcelData.h"
#include "tables/SoundTableItem.h"
#include "tables/SpellTableItem.h"
#include "tables/TableHelper.h"
#include "tables/unitTableItem.h"

namespace Ostra::GameBattle {

using GameLib::KvUnit::Unit;

namespace {

void play(const std::string& sound) { SoundManager::Instance().PlaySound(AssetType::Sound, sound); }

std::string nameOf(const Fighter& unit) {
  if (unit.BuildData) return unit.BuildData->BuildingCodenameClient;
  if (unit.ObjType == BaseObject::Kind::Spell) {
    const SpellTableItem* const tactic = ExcelData::GetSpellDic().find(unit.listID);
    return tactic ? std::string(tactic->ClientCodename) : "";
  }
  const unitTableItem* const row =
      unit.ObjType == BaseObject::Kind::Zabing ? ExcelData::GetunitDic().find(unit.listID) : nullptr;
  return row ? std::string(row->ClientName) : unit.listID;
}

}  // namespace

void FighterSounds::Init() {
  const std::string name = nameOf(*fighter);
  sound_ = name.empty() ? nullptr : TableHelper::GetSoundByCodeName(name);
  object().add<UnitSound>()->Init(fighter, sound_);
}

// Defenders on the field outside the city gate summon their soldiers without a sound.
void FighterSounds::OnSummon() const {
  if (!sound_) return;
  const bool isPlayers = fighter->groupType == BaseObject::Camp::Self;
  if (isPlayers && fighter->ObjType == BaseObject::Kind::Hero) SoundManager::Instance().PlayVoice(sound_->SummonVoice);
  if (isPlayers || !fighter->isOutCity) play(sound_->SummonSound);
}

void FighterSounds::OnStruck(Ref<Unit>, float) {
  if (sound_ && fighter->ObjType != BaseObject::Kind::Zabing) play(sound_->GetHitSound);
}

void FighterSounds::OnDieEnter() {
  if (!sound_ || fighter->ObjType == BaseObject::Kind::Zabing) return;
  play(sound_->DeathSound);
  if (fighter->ObjType == BaseObject::Kind::Hero && fighter->groupType == BaseObject::Camp::Self)
    SoundManager::Instance().PlayVoice(sound_->DeathVoice);
}

const MemberTable<FighterSounds> kFighterSounds = {};

}  // namespace Ostra::GameBattle
