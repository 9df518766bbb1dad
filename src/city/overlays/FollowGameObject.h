#pragma once

#include "objects/Component.h"

namespace Ostra {

// Keeps its object behind the followed object. The distance between them is `PosY` minus the height of the followed
// object.
class FollowGameObject : public Component {
public:
  float PosY = 530;  // height of the followed object at which the distance is 0
  bool IsLookAt = true;

  Ref<Object> FollowObject() const { return followObject_; }
  void FollowObject(Ref<Object> followed);
  void UpdatePos();

  void onFrame() override { UpdatePos(); }

private:
  Ref<Object> followObject_;
};

}  // namespace Ostra
