#include "abilities/Effect.h"
#include "abilities/Mover.h"
#include "abilities/UnitManager.h"
#include "assets/PoolManager.h"

namespace Ostra::GameLib::KvUnit {

// Shoots a bullet at the unit's target: (EffectLaunchBullet {:AmmoUnit "Arrow" :Speed 14.0 :ImpactEffect (EffectDamage
// {})}). If the previous bullet of this effect is still flying, that bullet hits at once.
class EffectLaunchBullet final : public Effect {
public:
  UnitName AmmoUnitName;
  float speed = 1;
  vec3 LaunchOffset{0};
  std::shared_ptr<Effect> ImpactEffect;
  std::shared_ptr<Mover> newMover;  // default: a TrackMover, which follows the target

protected:
  void OnInit(const BuiltinCallContext&) override {
    if (newMover) return;
    const auto track = std::make_shared<TrackMover>();
    track->Speed = speed;
    newMover = track;
  }

  void OnExec(Context& context) override {
    if (ammoUnit_) land();
    const std::shared_ptr<Ability> cause = ability();
    ammoUnit_ = UnitManager::CreateUnit(AmmoUnitName.name, context, *SrcUnit, cause.get());
    if (!ammoUnit_) return;
    ammoUnit_->groupType = SrcUnit->groupType;
    ammoUnit_->transform().setPosition(SrcUnit->positionOf("FirePoint") + LaunchOffset);
    DstUnit = SrcUnit->aim();
    if (!DstUnit) return land();

    if (auto* track = dynamic_cast<TrackMover*>(newMover.get())) track->SetTarget(DstUnit);
    if (auto* arc = dynamic_cast<ParabolaMover*>(newMover.get())) {
      arc->SrcPosition = ammoUnit_->transform().position();
      arc->TargetPosition = DstUnit->transform().position();
    }
    ammoUnit_->SetTrailEnable(true);
    ammoUnit_->AddMover(newMover);
    // The listener keeps the effect alive, because the shooter and its ability may be gone when the bullet arrives.
    newMover->MoveEndEvent = [self = shared_from_this()] { static_cast<EffectLaunchBullet&>(*self).land(); };
    newMover->Start();
    EffectContext->Define("DstUnit", unitNode(DstUnit));
  }

private:
  // Removes the bullet. If the shooter and the target still exist, runs the impact effect.
  void land() {
    const std::shared_ptr<Effect> held = shared_from_this();
    const Ref<Unit> ammo = std::exchange(ammoUnit_, nullptr);
    newMover->Stop();
    if (ammo) {
      ammo->SetTrailEnable(false);
      UnitManager::RemoveUnit(ammo);
      ammo->OnExit();
      const Ref<Object> model = ammo->object();
      destroy(ammo);
      PoolInstantiater::UnSpawn(true, model);
    }
    if (SrcUnit && DstUnit) run(ImpactEffect, DstUnit);
  }

  Ref<Unit> ammoUnit_;
};

const EffectFactory<EffectLaunchBullet> kEffectLaunchBullet{
    "EffectLaunchBullet", {
                              {":AmmoUnit", &EffectLaunchBullet::AmmoUnitName, kRequired},
                              {":Speed", &EffectLaunchBullet::speed},
                              {":LaunchOffset", &EffectLaunchBullet::LaunchOffset},
                              {":ImpactEffect", &EffectLaunchBullet::ImpactEffect},
                              {":Mover", &EffectLaunchBullet::newMover},
                          }};

}  // namespace Ostra::GameLib::KvUnit
