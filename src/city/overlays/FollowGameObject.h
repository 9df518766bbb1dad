#pragma once

#include "objects/Component.h"

namespace Ostra {

// Keeps an object behind the object that it follows. The distance between the two is `PosY` minus the height of the
// followed object.
class FollowGameObject : public Component {
public:
  float PosY = 530;  // the distance is `PosY` minus the height of the followed object
  bool IsLookAt = true;

  Ref<Object> FollowObject() const { return followObject_; }
  void FollowObject(Ref<Object> followed);
  void UpdatePos();

  void onFrame() override { UpdatePos(); }

private:
  Ref<Object> followObject_;
};

}  // namespace Ostra
