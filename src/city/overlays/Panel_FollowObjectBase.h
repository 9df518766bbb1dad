#pragma once

#include "objects/RectTransform.h"
#include "units/UnitTypes.h"
#include "units/UnitVisual.h"

namespace Ostra {

class Panel_BloodControllerFollowObject;

// An overlay that stays over an object of the scene. Each overlay has a health bar.
class Panel_FollowObjectBase : public Component {
public:
  using ObjType = GameLib::KvUnit::ObjType;
  using UnitCamp = GameLib::KvUnit::UnitCamp;

  Ref<Panel_BloodControllerFollowObject> BloodFllow;
  Ref<RectTransform> ParentRectTransform;
  Ref<Object> FollowTransform;
  vec3 SelfOffset{0};

  void InitPosInfo(Ref<RectTransform> parent, Ref<Object> target, vec3 offset, ObjType type, UnitCamp camp);
  ObjType GetType() const { return curType_; }

  virtual bool IsCheckPosByFrame() const = 0;      // true: the overlay's position is updated in each frame
  virtual bool IsShow() const;                     // true: at least one part of the overlay is visible
  // Size of the overlay, measured from its position: x to the left and right edges, y to the top edge.
  virtual vec2 Reach() const { return {45, 34}; }
  // The area that other overlays shouldn't cover, relative to the overlay's position. Empty: other overlays can cover
  // this overlay.
  virtual Rect Area() const { return {}; }
  virtual bool AvoidsOverlays() const { return false; }  // true: the overlay moves if its area overlaps another overlay
  virtual vec3 Place() const { return FollowTransform->transform.position(); }
  virtual vec3 Offset() const { return SelfOffset; }
  virtual void OnInitInfo(UnitCamp camp);

  void onDestroyed() override;

private:
  ObjType curType_ = {};
};

// The overlay of a unit that can move, or of a building in a battle. In battles, it shows the health.
class Panel_SoldierFollowObject : public Panel_FollowObjectBase {
public:
  bool IsCheckPosByFrame() const override { return true; }
  void OnInitInfo(UnitCamp camp) override;
  vec3 Place() const override;  // the position of the visible model
  vec3 Offset() const override { return vec3(FollowTransform->transform.matrix() * vec4(SelfOffset, 0)); }

private:
  Ref<UnitVisual> body_;
};

class Panel_HeroFollowObject : public Panel_SoldierFollowObject {
public:
  void SetScaleNum(float num);
  vec2 Reach() const override;
  Rect Area() const override;
  bool AvoidsOverlays() const override { return true; }
  void OnInitInfo(UnitCamp camp) override;
  void onFrame() override { fitScale(); }

private:
  void fitScale();
};

}  // namespace Ostra
