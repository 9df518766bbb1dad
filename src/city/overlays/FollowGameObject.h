#pragma once

#include "objects/Component.h"

namespace Ostra {

// Keeps its object behind another one, the further the lower that is.
class FollowGameObject : public Component {
public:
  float PosY = 530;  // at this height it stands on it
  bool IsLookAt = true;

  Ref<Object> FollowObject() const { return followObject_; }
  void FollowObject(Ref<Object> followed);
  void UpdatePos();

  void onFrame() override { UpdatePos(); }

private:
  Ref<Object> followObject_;
};

}  // namespace Ostra
