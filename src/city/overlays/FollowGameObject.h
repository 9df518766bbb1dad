#pragma once

#include "objects/Component.h"

namespace Ostra {

// Lets an object follow another object from behind.
class FollowGameObject : public Component {
public:
  float PosY = 530;  // distance to the followed object = PosY - height of the followed object
  bool IsLookAt = true;

  Ref<Object> FollowObject() const { return followObject_; }
  void FollowObject(Ref<Object> followed);
  void UpdatePos();

  void onFrame() override { UpdatePos(); }

private:
  Ref<Object> followObject_;
};

}  // namespace Ostra
