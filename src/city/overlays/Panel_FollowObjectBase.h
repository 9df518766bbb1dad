#pragma once

#include "canvas/RectTransform.h"
#include "units/UnitBody.h"
#include "units/UnitTypes.h"

namespace Ostra {

class Panel_BloodControllerFollowObject;

// Something of the interface that stays over an object of the scene. Each has a bar.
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

  virtual bool IsCheckPosByFrame() const = 0;      // its object moves about
  virtual bool IsShow() const;                     // there is something to see
  virtual vec2 Reach() const { return {45, 34}; }  // to both sides, and above its place
  virtual Rect Area() const { return {}; }         // that no other one may cover, from its place; empty: none
  virtual bool MakesWay() const { return false; }  // moves aside where the areas of two overlap
  virtual vec3 Place() const { return FollowTransform->transform.position(); }
  virtual vec3 Offset() const { return SelfOffset; }
  virtual void OnInitInfo(UnitCamp camp);

  void onDestroyed() override;

private:
  ObjType curType_ = {};
};

// Over who moves about. Only heroes of rank have a tag with their name; all others have a bar when they fight.
class Panel_SoldierFollowObject : public Panel_FollowObjectBase {
public:
  bool IsCheckPosByFrame() const override { return true; }
  void OnInitInfo(UnitCamp camp) override;
  vec3 Place() const override;  // where he is seen
  vec3 Offset() const override { return vec3(FollowTransform->transform.matrix() * vec4(SelfOffset, 0)); }

private:
  Ref<UnitBody> body_;
};

class Panel_HeroFollowObject : public Panel_SoldierFollowObject {
public:
  void SetScaleNum(float num);
  vec2 Reach() const override;
  Rect Area() const override;
  bool MakesWay() const override { return true; }
  void OnInitInfo(UnitCamp camp) override;
  void onFrame() override { fitScale(); }

private:
  void fitScale();
};

}  // namespace Ostra
