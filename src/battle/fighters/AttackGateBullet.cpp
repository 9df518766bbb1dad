#include "fighters/AttackGateBullet.h"

#include "assets/PoolManager.h"
#include "assets/SoundManager.h"
#include "camera/CameraMove.h"
#include "core/OstraUtil.h"

namespace Ostra::GameBattle {

using GameLib::KvUnit::ParabolaMover;
using GameLib::KvUnit::Unit;

void AttackGateBullet::SetBulletInfo(const std::string& name, vec3 start, vec3 target, Ref<Object> parent) {
  const Ref<Object> stone = PoolInstantiater::Spawn(name, start);
  stone->setParent(parent);
  stone->transform.setPosition(start);
  bullet_ = OstraUtil::TouchComponent<Unit>(stone);
  bullet_->SetUnitBullet();
  flight_ = std::make_shared<ParabolaMover>();
  flight_->SrcPosition = start;
  flight_->TargetPosition = target;
  flight_->Height = height;
  flight_->Speed = speed;
  bullet_->AddMover(flight_);
  SoundManager::Instance().PlaySound(AssetType::Sound, "SOUND_ACTION_TACTICS_MANGONEL");
  flight_->MoveEndEvent += {shared_from_this(), &AttackGateBullet::RunMover_MoveEndEvent};
  flight_->Start();
}

void AttackGateBullet::RunMover_MoveEndEvent() {
  if (bullet_) {
    PoolInstantiater::UnSpawn(
        true, PoolInstantiater::Spawn("Spell/TX_toushiji_baozha", bullet_->transform().position()), 3);
    SoundManager::Instance().PlaySound(AssetType::Sound, "SOUND_ACTION_BUILDING_ATTACK_JUPAO_02");
    if (const Ref<CameraMove> camera = CameraMove::Instance()) camera->PlayShakeScreen(0, 0.5f, 0.3f);
  }
  remove();
}

void AttackGateBullet::Update() {
  if (const Ref<Unit> stone = bullet_) stone->onUpdate();
}

void AttackGateBullet::StopMove() {
  if (flight_) flight_->Stop();
  remove();
}

void AttackGateBullet::remove() {
  if (bullet_) {
    const Ref<Object> stone = bullet_->object();
    if (flight_) bullet_->RemoveMover(*flight_);
    PoolInstantiater::UnSpawn(true, stone);
  }
  bullet_ = nullptr;
  flight_ = nullptr;
}

}  // namespace Ostra::GameBattle
