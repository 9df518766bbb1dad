#include "fighters/Gun.h"

#include "fighters/Arms.h"
#include "fighters/Targets.h"
#include "record/Recorder.h"
#include "units/PaoTaAutoRotate.h"

namespace Ostra::GameBattle {

void Gun::onCreated() {
  FighterPart::onCreated();
  gun_ = component<PaoTaAutoRotate>();
}

void Gun::onUpdate() { fighter->arms->isPaoTaTurning = gun_->IsAiming(); }

void Gun::OnPaoTaRotate() {
  const Ref<Fighter> aim = fighter->targets->aim();
  if (!aim) return;
  const float angle = gun_->AngleTo(aim->transform().position());
  fighter->AddEvent(RecordFactory::CreatePaoTaRotateRecord(fighter->GetRecordId(), angle, 0));
  SetPaoTaRate(angle);
}

void Gun::SetPaoTaRate(float angle) {
  gun_->Aim(angle);
  fighter->arms->isPaoTaTurning = gun_->IsAiming();
}

const Described<Gun> kGun = {};

}  // namespace Ostra::GameBattle
