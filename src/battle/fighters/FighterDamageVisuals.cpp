#include "fighters/FighterDamageVisuals.h"

#include "abilities/Ability.h"
#include "assets/PoolManager.h"
#include "assets/SoundManager.h"
#include "buildings/BuildGroups.h"
#include "buildings/BuildingData.h"
#include "buildings/ProducedResource.h"
#include "camera/CameraMove.h"
#include "core/GameQualitySetting.h"
#include "core/GameResType.h"
#include "core/OstraUtil.h"
#include "heroes/HeroData.h"
#include "match/BattleScreenHooks.h"
#include "match/BattleState.h"
#include "overlays/Panel_FloatTextScript.h"
#include "record/Recorder.h"
#include "tables/LanguageManager.h"
#include "tables/heroTableItem.h"
#include "town/BuildingInfo.h"
#include "town/BuildingManager.h"
#include "units/UnitVisual.h"
#include "world/Random.h"

namespace Ostra::GameBattle {

using GameLib::KvUnit::Ability;
using GameLib::KvUnit::Unit;
using ShowType = Panel_FloatTextScript::ShowType;

namespace {

constexpr vec3 kOverHead{0, 3, 0};

void showEffect(const std::string& effect, vec3 place, float seconds, bool isUI = false) {
  PoolInstantiater::UnSpawn(true, PoolInstantiater::Spawn(effect, place, isUI), seconds);
}

}  // namespace

void FighterDamageVisuals::ShowHurt(const Unit& attacker, const Ability* cause, float damage, bool isCrit) {
  const Ref<Panel_FloatTextScript> numbers = Panel_FloatTextScript::Instance();
  if (!numbers || !cause || attacker.ObjType != BaseObject::Kind::Hero || damage <= 0) return;
  const bool isBlow = cause == attacker.NormalATKAbility.get();
  const vec3 place = isBlow ? vec3(service<Random>().fraction() - 0.5f, 2.5f, 0) : kOverHead;
  const bool isGateWall = fighter->BuildData && fighter->BuildData->tid == BuildTID::GATEWALL;
  numbers->ShowHp(isBlow ? ShowType::Normal : ShowType::Skill, -toInt(damage), isCrit && !isGateWall, object(), place);
}

void FighterDamageVisuals::ShowHealed(float hp) {
  if (const Ref<Panel_FloatTextScript> numbers = Panel_FloatTextScript::Instance())
    numbers->ShowHp(ShowType::Heal, toInt(hp), false, object(), kOverHead);
}

void FighterDamageVisuals::ShowDefeat(Ref<Unit> by) {
  const auto isHero = [](const Unit& unit) { return unit.ObjType == BaseObject::Kind::Hero && unit.HeroData; };
  if (fighter->groupType != BaseObject::Camp::Enemy || !isHero(*fighter) || !by || !isHero(*by)) return;
  const heroTableItem* const row = fighter->HeroData->heroTableItem;
  if (!row || row->UniorHer != 1) return;
  battleScreen().ShowTips({.text = LanguageManager::GetLanguageText("Panel_BattleTip_Kill_Hero",
                               {LanguageManager::GetLanguageText(fighter->HeroData->NameTextID)}),
      .type = BattleTip::Type::HeroHead,
      .hero = by->HeroData});
  SoundManager::Instance().PlaySound(AssetType::Sound, "SOUND_PROMPT_DEFEAT");
}

void FighterDamageVisuals::ResourceEffectGold() {
  const BuildingData& building = *fighter->BuildData;
  if (building.Group == BuildGroupType::GoldVault || producedResource(building) == GameResType::Gold ||
      building.stored_glod >= 1)
    showResource("Effect_Bui_jinbishouji_Body_002");
}
void FighterDamageVisuals::ResourceEffectFood() {
  const BuildingData& building = *fighter->BuildData;
  if (building.Group == BuildGroupType::OilTank || producedResource(building) == GameResType::Elixir ||
      building.stored_food >= 1)
    showResource("Effect_Bui_maisuishouji_Body_002");
}

void FighterDamageVisuals::showResource(const char* effect) {
  constexpr float kSeconds = 1.5f;
  const float now = battleState().seconds();
  if (now < resourceUntil_) return;
  resourceUntil_ = now + kSeconds;
  showEffect(effect, transform().position(), kSeconds, true);
}

void FighterDamageVisuals::ChangeScale(float scale, float seconds) {
  growing_.stop();
  transform().setLocalScale(vec3(1));
  if (scale != 1) growing_ = scaleTo(object(), vec3(scale), seconds > 0 ? seconds : 1);
}

void FighterDamageVisuals::ShowImpact() {
  if (!fighter->BuildData) return;
  constexpr float kDebris = 1;
  const float now = battleState().seconds();
  if (const std::string& effect = fighter->BuildData->BrokenEffect; !effect.empty() && now >= debrisUntil_) {
    debrisUntil_ = now + kDebris;
    showEffect("Hero/Effect_Her_common/" + effect, transform().position(), kDebris);
  }
  // Only the model shakes, because the position of the building decides which attackers reach it.
  if (shake_)
    shake_->restart();
  else if (object().childCount() > 0)
    shake_ = shake(*object().child(size_t{0}), {0.1f, 0, 0.1f}, 0.2f);
}

// If less than half of a building's health is left, it burns.
void FighterDamageVisuals::OnStruck(Ref<Unit>, float) {
  if (!fire_ && fighter->buildInfo && fighter->HP() < fighter->MaxHP() / 2) burn();
}

// Sets the building on fire. The fire burns until the building is destroyed.
void FighterDamageVisuals::burn() {
  constexpr float kWidth = 3;  // width of the building for which the effect was made, in cells
  fire_ = PoolInstantiater::Spawn("Building/Effect_Bui_ranshao", transform().position());
  if (!fire_) return;
  fire_->setParent(object());
  fire_->transform.setLocalScale(vec3(static_cast<float>(fighter->buildInfo->gridW) / kWidth));
}

void FighterDamageVisuals::OnDieEnter() {
  constexpr float kSeconds = 2;
  if (fighter->BuildData) return showRuin();
  if (fighter->ObjType != BaseObject::Kind::Zabing) return;
  showEffect("Soilder/Effect_Uni_ty_siwang", transform().position(), kSeconds);
  if (fighter->listID.starts_with("Uni_chongche"))
    showEffect("Soilder/Effect_Uni_chongche_Attack_01_die", transform().position(), kSeconds);
}

// Shows how a building becomes a ruin. Segments of the gate wall are excluded, because GateWallObject shows their
// collapse.
void FighterDamageVisuals::showRuin() {
  if (!fighter->buildInfo || fighter->BuildData->tid == BuildTID::GATEWALL) return;
  const int64_t id = fighter->GetRecordId();
  const vec3 place = transform().position();
  if (fire_) PoolInstantiater::UnSpawn(true, fire_);
  for (const Ref<Object>& part : object().children()) part->setActive(false);
  // Always takes both random numbers, even if they aren't needed, so that a battle uses the same numbers on all
  // devices.
  const auto turn = static_cast<float>(Recorder::Instance().GetRandomValue(id, ""));
  const bool isClearing = Recorder::Instance().GetRandomValue(id, "OnDieEnter") < 0.5;
  OstraUtil::TouchComponent<BuildingManager>(object())->BuildingBomb(*fighter->buildInfo, turn);
  if (GameQualitySetting::Instance().QualityType() == GameQualityType::Hight) {
    constexpr float kClears = 5, kStays = 1000;
    showEffect("yanwu_feixu", place, isClearing ? kClears : kStays, true);
  }
  const Ref<CameraMove> camera = CameraMove::Instance();
  if (camera && fighter->buildType == BuildBattleType::Function) camera->PlayShakeScreen(0, 0, 0);
}

// The body of a hero stays visible for kLies seconds. The objects of all dead units are destroyed after kGone seconds.
void FighterDamageVisuals::OnDieOver() {
  constexpr float kLies = 1.5f, kGone = 5;
  callLater("Destroy", kGone);
  if (const auto texts = Panel_FloatTextScript::Instance()) texts->Clear(object());
  if (fighter->BuildData) return;
  if (fighter->ObjType == BaseObject::Kind::Hero)
    callLater("Hide", kLies);
  else
    Hide();
}

void FighterDamageVisuals::Hide() {
  object().setActive(false);
  if (const Ref<UnitVisual> body = component<UnitVisual>()) body->releaseModel();
}
void FighterDamageVisuals::Destroy() { destroy(object()); }

const MemberTable<FighterDamageVisuals> kFighterDamageVisuals =
    Members<&FighterDamageVisuals::Hide, &FighterDamageVisuals::Destroy>{};

}  // namespace Ostra::GameBattle
