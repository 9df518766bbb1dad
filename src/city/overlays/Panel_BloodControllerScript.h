#pragma once

#include "overlays/Panel_FollowObjectBase.h"
#include "ui/BaseWidget.h"
#include "values/OrderedMap.h"

namespace Ostra {

class AddNum;
class BuildingInfo;
class Panel_BuildTopInfo;

// Over a building: its bubble, and what it just gave.
class Panel_BuildingFollowObject : public Panel_FollowObjectBase {
public:
  Ref<Panel_BuildTopInfo> BuildTopInfo;
  Ref<AddNum> NumAdd;

  bool IsCheckPosByFrame() const override { return false; }
  bool IsShow() const override;
  void OnInitInfo() override;
  void OnPlayerAddExp(int32_t num);
};

// The screen below all others that holds what follows objects of the scene, one thing for each object.
class Panel_BloodControllerScript : public KvLib::BaseWidgetSingleton<Panel_BloodControllerScript> {
public:
  Ref<RectTransform> Group_Root;
  Ref<Panel_BuildingFollowObject> BuildingFollowObject;  // copied for each building

  void AddFollowObject(Ref<Object> target);  // none when it has one
  void RemoveFollowObjectByObj(Ref<Object> target);
  Ref<Panel_FollowObjectBase> GetFollowObjectByObj(Ref<Object> target) const;
  void ShowFollowObject(bool show) { Group_Root->object().setActive(show); }
  void RemoveAllObject();

  void Open() override;
  void onDestroyed() override { RemoveAllObject(); }

protected:
  void Close() override;

private:
  void onGain(Ref<BuildingInfo> building, const std::string& icon, int32_t num);

  std::vector<std::pair<Ref<Object>, Ref<Panel_FollowObjectBase>>> followObjects_;
};

}  // namespace Ostra
