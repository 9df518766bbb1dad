#pragma once

#include "objects/Component.h"

namespace Ostra {

// Keeps an object behind the object that it follows, opposite to its forward direction. The higher the followed object
// is, the smaller is the distance: see `PosY`.
class FollowGameObject : public Component {
public:
  float PosY = 530;  // distance between the two objects, plus the height of the followed object
  bool IsLookAt = true;

  Ref<Object> FollowObject() const { return followObject_; }
  void FollowObject(Ref<Object> followed);
  void UpdatePos();

  void onFrame() override { UpdatePos(); }

private:
  Ref<Object> followObject_;
};

}  // namespace Ostra
