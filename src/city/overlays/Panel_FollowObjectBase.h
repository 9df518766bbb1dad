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

  virtual bool IsCheckPosByFrame() const = 0;  // true: the overlay's position is updated in each frame
  virtual bool IsShow() const;                 // true: at least one part of the overlay is visible
  virtual void SetScaleNum(float) {}           // sets the scale of a hero's name tag
  virtual vec3 Place() const { return FollowTransform->transform.position(); }
  virtual void OnInitInfo(UnitCamp camp);
  static bool IsInBattle();  // returns false in the arena and in drills, where the heroes are lined up first

  void onDestroyed() override;

private:
  ObjType curType_ = {};
};

// The overlay of a unit that can move. In battles, it shows the health.
class Panel_SoldierFollowObject : public Panel_FollowObjectBase {
public:
  bool IsCheckPosByFrame() const override { return true; }
  void OnInitInfo(UnitCamp camp) override;
  vec3 Place() const override;  // the position of the visible model

private:
  Ref<UnitVisual> body_;
};

class Panel_HeroFollowObject : public Panel_SoldierFollowObject {
public:
  void SetScaleNum(float num) override;
  void OnInitInfo(UnitCamp camp) override;
};

}  // namespace Ostra
