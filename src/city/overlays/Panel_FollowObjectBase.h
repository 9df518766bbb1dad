#pragma once

#include "canvas/RectTransform.h"

namespace Ostra {

// Something of the interface that stays over an object of the scene.
class Panel_FollowObjectBase : public Component {
public:
  Ref<RectTransform> ParentRectTransform;
  Ref<Object> FollowTransform;
  vec3 SelfOffset{0};

  void InitPosInfo(Ref<RectTransform> parent, Ref<Object> target, vec3 offset);

  virtual bool IsCheckPosByFrame() const = 0;  // its object moves about
  virtual bool IsShow() const = 0;             // there is something to see
  virtual void OnInitInfo() {}

  void onDestroyed() override;
};

}  // namespace Ostra
