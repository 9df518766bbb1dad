#include "overlays/FollowGameObject.h"

namespace Ostra {

void FollowGameObject::FollowObject(Ref<Object> followed) {
  followObject_ = followed;
  UpdatePos();
}

void FollowGameObject::UpdatePos() {
  if (!followObject_) return;
  const Transform& target = followObject_->transform;
  const vec3 place = target.position();
  transform().setPosition(place + target.forward() * (place.y - PosY));
  if (IsLookAt) transform().lookAt(place);
}

const MemberTable<FollowGameObject> kFollowGameObject = Members<&FollowGameObject::PosY, &FollowGameObject::IsLookAt,
    taking<>(&FollowGameObject::FollowObject), taking<Ref<Object>>(&FollowGameObject::FollowObject)>{};

}  // namespace Ostra
