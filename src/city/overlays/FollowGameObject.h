#pragma once

#include "objects/Component.h"

namespace Ostra {

// Keeps its object behind the followed object. The distance is the height by which the followed object is below `PosY`.
class FollowGameObject : public Component {
public:
  float PosY = 530;  // at this height the distance is 0
  bool IsLookAt = true;

  Ref<Object> FollowObject() const { return followObject_; }
  void FollowObject(Ref<Object> followed);
  void UpdatePos();

  void onFrame() override { UpdatePos(); }

private:
  Ref<Object> followObject_;
};

}  // namespace Ostra
