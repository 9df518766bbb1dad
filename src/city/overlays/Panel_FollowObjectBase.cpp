#include "overlays/Panel_FollowObjectBase.h"

#include "overlays/FollowObjectManager.h"

namespace Ostra {

void Panel_FollowObjectBase::InitPosInfo(Ref<RectTransform> parent, Ref<Object> target, vec3 offset) {
  ParentRectTransform = parent;
  FollowTransform = target;
  SelfOffset = offset;
  OnInitInfo();
  FollowObjectManager::Instance().Add(this);
}

void Panel_FollowObjectBase::onDestroyed() { FollowObjectManager::Instance().Remvoe(*this); }

}  // namespace Ostra
