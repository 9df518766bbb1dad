#include "overlays/Panel_FollowObjectBase.h"

#include "ground/CurrentScene.h"
#include "ground/Ground.h"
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

void Panel_FollowObjectBase::OnInitInfo(UnitCamp camp) {
  using State = Panel_BloodControllerFollowObject::HeroBloodState;
  BloodFllow->InitInfo(FollowTransform, CurrentScene::IsBattleScene() ? State::Battle : State::View, curType_, camp);
}

bool Panel_FollowObjectBase::IsShow() const { return BloodFllow->IsShow(); }

void Panel_FollowObjectBase::onDestroyed() { FollowObjectManager::Instance().Remvoe(*this); }

// Soldiers have smaller bars, so that heroes stand out in a crowd.
void Panel_SoldierFollowObject::OnInitInfo(UnitCamp camp) {
  constexpr float kSmall = 0.55f;
  body_ = FollowTransform->component<UnitVisual>();
  if (GetType() != ObjType::Hero)
    BloodFllow->transform().setLocalScale(vec3(GetType() == ObjType::Zabing ? kSmall : 1));
  Panel_FollowObjectBase::OnInitInfo(camp);
}

vec3 Panel_SoldierFollowObject::Place() const {
  return body_ && body_->model ? body_->model->transform.position() : Panel_FollowObjectBase::Place();
}

void Panel_HeroFollowObject::OnInitInfo(UnitCamp camp) {
  fitScale();
  Panel_SoldierFollowObject::OnInitInfo(camp);
}

// Makes the name tag larger in the city, because the camera is farther from the heroes there than in the town hall.
void Panel_HeroFollowObject::fitScale() {
  const bool isOutside = CurrentScene::scene_status() == KvLib::GameSceneType::PlayerScene && !ground().InInternal;
  const float scale = isOutside ? 1.6f : 1;
  if (BloodFllow->transform().localScale().x != scale) SetScaleNum(scale);
}

vec2 Panel_HeroFollowObject::Reach() const {
  constexpr vec2 kBar(26, 10), kName(48, 40), kNameAndStrength(48, 66);
  const vec2 reach = !BloodFllow->Group_Name->active()   ? kBar
                     : BloodFllow->Group_Fight->active() ? kNameAndStrength
                                                         : kName;
  return reach * BloodFllow->transform().localScale().x;
}

Rect Panel_HeroFollowObject::Area() const {
  constexpr float kBelowBar = 2;  // margin below the health bar
  const Transform& bar = BloodFllow->transform();
  const vec2 reach = Reach();
  return {-reach.x, bar.localPosition().y - kBelowBar * bar.localScale().y, 2 * reach.x, reach.y};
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
