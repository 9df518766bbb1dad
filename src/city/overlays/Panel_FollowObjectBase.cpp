#include "overlays/Panel_FollowObjectBase.h"

#include "ground/CurrentScene.h"
#include "overlays/FollowObjectManager.h"
#include "overlays/Panel_BloodControllerFollowObject.h"

namespace Ostra {

void Panel_FollowObjectBase::InitPosInfo(
    Ref<RectTransform> parent, Ref<Object> target, vec3 offset, ObjType type, UnitCamp camp) {
  ParentRectTransform = parent;
  FollowTransform = target;
  SelfOffset = offset;
  curType_ = type;
  OnInitInfo(camp);
  FollowObjectManager::Instance().Add(this);
}

bool Panel_FollowObjectBase::IsInBattle() {
  return CurrentScene::IsBattleScene() && CurrentScene::CurBattleStage() != BattleStage::OutCastle;
}

void Panel_FollowObjectBase::OnInitInfo(UnitCamp camp) {
  using State = Panel_BloodControllerFollowObject::HeroBloodState;
  BloodFllow->InitInfo(FollowTransform, IsInBattle() ? State::Battle : State::View, curType_, camp);
}

bool Panel_FollowObjectBase::IsShow() const { return BloodFllow->IsShow(); }

void Panel_FollowObjectBase::onDestroyed() { FollowObjectManager::Instance().Remvoe(*this); }

void Panel_SoldierFollowObject::OnInitInfo(UnitCamp camp) {
  body_ = FollowTransform->component<UnitVisual>();
  Panel_FollowObjectBase::OnInitInfo(camp);
}

vec3 Panel_SoldierFollowObject::Place() const {
  return body_ && body_->model ? body_->model->transform.position() : Panel_FollowObjectBase::Place();
}

// Makes the name tag larger in the city, because the camera is far from the heroes there.
void Panel_HeroFollowObject::OnInitInfo(UnitCamp camp) {
  SetScaleNum(CurrentScene::scene_status() == KvLib::GameSceneType::PlayerScene ? 1.6f : 1);
  Panel_SoldierFollowObject::OnInitInfo(camp);
}

void Panel_HeroFollowObject::SetScaleNum(float num) {
  Transform& bar = BloodFllow->transform();
  bar.setLocalScale({num, num, 1});
  const vec3 place = bar.localPosition();
  bar.setLocalPosition({place.x, (num - 1) * 20, place.z});
}

const MemberTable<Panel_FollowObjectBase> kPanel_FollowObjectBase = Members<&Panel_FollowObjectBase::BloodFllow>{};
const MemberTable<Panel_SoldierFollowObject, Panel_FollowObjectBase> kPanel_SoldierFollowObject = {};
const MemberTable<Panel_HeroFollowObject, Panel_SoldierFollowObject> kPanel_HeroFollowObject =
    Members<&Panel_HeroFollowObject::SetScaleNum>{};

}  // namespace Ostra
