#include "field/GateBreakCutscene.h"

#include "assets/SoundManager.h"
#include "camera/CameraShots.h"
#include "core/RunTimer.h"
#include "field/BattleManager.h"
#include "ground/BuildingLookup.h"
#include "ground/Gates.h"
#include "match/BattleScreenHooks.h"
#include "record/Recorder.h"
#include "tables/LanguageManager.h"
#include "town/BuildingCombineManager.h"
#include "town/CityWall.h"

namespace Ostra::GameBattle {

namespace {

Ref<CityWallCompleteScript> wall() {
  const Ref<ICityGate> gate = Gates::ChengmenGroup();
  return gate ? gate->component<CityWallCompleteScript>() : Ref<CityWallCompleteScript>();
}

bool isSkipped() {
  const Ref<CityWallCompleteScript> attacked = wall();
  return !attacked || attacked->is_skip;
}

// Chooses the parts of the wall that break. In a replay, they are the same as in the recorded attack.
void choose(CityWallCompleteScript& attacked) {
  int32_t& type = Recorder::Instance().GateBreakType;
  if (!RecordFactory::IsRecording()) type = CityWallCompleteScript::ATTACK_GATE_TYPE_1_2_M_3_4;
  attacked.selectBreaches(type);
}

void run(Routine routine) { RunTimer::Instance().start(std::move(routine), &BattleManager::Instance().scope); }

}  // namespace

void GateBreakCutscene::StartAttackGate() {
  if (isSkipped()) return;
  const Ref<CityWallCompleteScript> attacked = wall();
  choose(*attacked);
  AttackGateBulletOver();
  const vec3 gate = *attacked->GetGatePos();
  // Position of the catapults, relative to the gate, if the battle screen doesn't define it.
  constexpr vec3 kCamp{-30, 2, 0};
  const vec3 camp = battleScreen().GetShootPos ? battleScreen().GetShootPos() : gate + kCamp;
  for (const Ref<Object>& part : attacked->break_list()) CreateAttackGateBullet(camp, part->transform.position());
  run(throwAtGate(camp, gate));
  run(breakGate());
}

vec3 GateBreakCutscene::randomOffset() {
  constexpr vec3 kSteps{4, 4, 2};
  constexpr int32_t kFrom = -5, kEnd = 5;
  const int32_t x = random_.whole(kFrom, kEnd), y = random_.whole(kFrom, kEnd), z = random_.whole(kFrom, kEnd);
  return kSteps * vec3(x, y, z);
}

Routine GateBreakCutscene::throwAtGate(vec3 from, vec3 gate) {
  constexpr int kStones = 5;
  constexpr float kPause = 0.1f;
  for (int i = 0; i < kStones && !isSkipped(); ++i) {
    CreateAttackGateBullet(i == 0 ? from : from + randomOffset(), gate);
    if (i == 0)
      co_await seconds(kPause);
    else
      co_await nextFrame();
  }
}

Routine GateBreakCutscene::breakGate() {
  constexpr float kUntilTheyHit = 1.5f, kToEnjoy = 2;
  co_await seconds(kUntilTheyHit);
  if (isSkipped()) co_return;
  // Removes the gate from the mesh in which all buildings are drawn together, so that the gate can break.
  if (const auto gate = BuildingLookup::GetBuildingByTid(BuildTID::GATE))
    BuildingCombineManager::Instance().RemoveBuilding(gate->Guid, gate->model);
  wall()->GroupBreak();
  battleScreen().ShowTips({.text = LanguageManager::GetLanguageText("Panel_BattleTip_Destory_Gate")});
  SoundManager::Instance().PlaySound(AssetType::Sound, "SOUND_EFFECT_BATTLE_COLLAPSE");
  co_await seconds(kToEnjoy);
  if (isSkipped()) co_return;
  AttackGateBulletOver();
  CameraShots::Instance()->SwitchFromGateToCastleNoAnim(0);
}

void GateBreakCutscene::CreateAttackGateBullet(vec3 from, vec3 target) {
  constexpr float kHeight = 15, kSpeed = 25;
  const auto stone = std::make_shared<AttackGateBullet>();
  stone->height = kHeight;
  stone->speed = kSpeed;
  stone->SetBulletInfo("Spell/TX_toushiji_zidan", from, target, ground().MapCenter);
  bullet_list.push_back(stone);
}

void GateBreakCutscene::UpdateAttackGate() {
  for (const auto& stone : bullet_list) stone->Update();
  std::erase_if(bullet_list, [](const auto& stone) { return !stone->isFlying(); });
}

void GateBreakCutscene::AttackGateBulletOver() {
  for (const auto& stone : bullet_list) stone->StopMove();
  bullet_list.clear();
}

void GateBreakCutscene::SkipAttackGate() {
  constexpr float kLook = 1;
  if (const Ref<CityWallCompleteScript> attacked = wall()) attacked->is_skip = true;
  AttackGateBulletOver();
  CameraShots::Instance()->SwitchFromSkipToCastle(kLook);
}

void GateBreakCutscene::GateBreakOver() {
  const Ref<CityWallCompleteScript> attacked = wall();
  if (!attacked) return Gates::IsCanPutAllLayer1(true);
  if (attacked->break_list().empty()) choose(*attacked);
  attacked->GateBreakOver();
}

}  // namespace Ostra::GameBattle
