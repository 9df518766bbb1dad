#include "fighters/Gun.h"

#include "fighters/FighterAttacks.h"
#include "fighters/Targeting.h"
#include "record/Recorder.h"
#include "units/PaoTaAutoRotate.h"

namespace Ostra::GameBattle {

void Gun::onCreated() {
  FighterPart::onCreated();
  gun_ = component<PaoTaAutoRotate>();
}

void Gun::onUpdate() { fighter->combat->isPaoTaTurning = gun_->IsTurning(); }

void Gun::OnPaoTaXunLuo() {
  gun_->looksAround = false;  // from now on, the tower's behaviour tree decides when the gun looks around
  gun_->LookAround(Recorder::Instance().unrecorded());
  fighter->combat->isPaoTaTurning = gun_->IsTurning();
}

void Gun::OnPaoTaRotate() {
  constexpr vec3 kBreast{0, 0.5f, 0};
  const Ref<Fighter> aim = fighter->targets->aim();
  if (!aim) return;
  const float nearest = fighter->targets->minFireRadius, range = fighter->targets->FireRadius() - nearest;
  const float distance = range > 0 ? (fighter->targets->distanceTo(*aim) - nearest) / range : 0;
  const auto [turn, tilt] = gun_->AngleTo(aim->transform().position() + kBreast, distance);
  fighter->AddEvent(RecordFactory::CreatePaoTaRotateRecord(fighter->GetRecordId(), turn, tilt));
  SetPaoTaRate(turn, tilt);
}

void Gun::OnAttackEnter() { gun_->Fire(); }

void Gun::SetPaoTaRate(float turn, float tilt) {
  gun_->Aim({turn, tilt});
  fighter->combat->isPaoTaTurning = gun_->IsTurning();
}

const MemberTable<Gun> kGun = {};

}  // namespace Ostra::GameBattle
