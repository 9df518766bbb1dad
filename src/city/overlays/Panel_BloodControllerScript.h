#pragma once

#include "overlays/Panel_FollowObjectBase.h"
#include "ui/BaseWidget.h"
#include "values/OrderedMap.h"

namespace Ostra {

class AddNum;
class BuildingBottomUnit;
class BuildingInfo;
class Panel_BuildTopInfo;
class UnitBar;
namespace GameBattle {
class BaseObject;
}

// The overlay of a building. It shows the bubble, gained amounts and a button that opens the upgrade dialog; in
// battles, it shows the health.
class Panel_BuildingFollowObject : public Panel_FollowObjectBase {
public:
  Ref<Panel_BuildTopInfo> BuildTopInfo;
  Ref<AddNum> NumAdd;
  Ref<RectTransform> BottomPos;
  Ref<BuildingBottomUnit> BuildBottomInfo;

  void RefreshBottomPos(vec2 pos);  // moves the upgrade button to `pos`, if the button is visible
  void SetBuildTopInfoState(bool state);
  void OnPlayerAddExp(int32_t num);

  bool IsCheckPosByFrame() const override { return false; }
  bool IsShow() const override;
  void OnInitInfo(UnitCamp camp) override;
};

// The screen that contains all overlays of scene objects. It lies below the main view. Each object has at most one
// overlay.
class Panel_BloodControllerScript : public KvLib::BaseWidgetSingleton<Panel_BloodControllerScript> {
public:
  using ObjType = GameLib::KvUnit::ObjType;
  using UnitCamp = GameLib::KvUnit::UnitCamp;

  Ref<RectTransform> Group_Root;
  // These three are the templates of the overlays for heroes, soldiers and buildings.
  Ref<Panel_HeroFollowObject> HeroFollowObject;
  Ref<Panel_SoldierFollowObject> SodierFollowObject;
  Ref<Panel_BuildingFollowObject> BuildingFollowObject;

  // Adds an overlay to an object. If the object already has an overlay, does nothing.
  void AddFollowObject(Ref<Object> target, ObjType type, UnitCamp group);
  // Returns the bar over a unit: see UnitBar. If the unit has none, adds one. Null: this screen is closed, or units of
  // this type have no health bar.
  static Ref<UnitBar> AddBar(GameBattle::BaseObject& unit, ObjType type, UnitCamp group);
  void RemoveFollowObjectByObj(Ref<Object> target);
  Ref<Panel_FollowObjectBase> GetFollowObjectByObj(Ref<Object> target) const;
  Ref<Panel_BloodControllerFollowObject> GetBloodUIByObj(Ref<Object> target) const;
  void ShowFollowObject(bool show) { Group_Root->object().setActive(show); }
  void InitObjList();  // adds an unused health bar for soldiers, so that a battle needn't create it
  void RemoveAllObject();

  void Open() override;
  void onFrame() override;
  void onDestroyed() override { RemoveAllObject(); }

protected:
  void Close() override;

private:
  struct OverlayEntry {
    Ref<Object> target;
    Ref<Panel_FollowObjectBase> item;
  };

  Ref<Panel_FollowObjectBase> make(const Panel_FollowObjectBase& original);
  void keepForReuse(Panel_FollowObjectBase& item);
  void stopListening(const OverlayEntry& followed);
  void onGain(Ref<BuildingInfo> building, const std::string& icon, int32_t num);

  OrderedMap<uint64_t, OverlayEntry> FollowObjectList_;  // overlays, by the ids of the objects over which they stay
  std::vector<Ref<Panel_FollowObjectBase>> freeBars_;    // unused health bars of soldiers
  bool isFighting_ = false;
};

}  // namespace Ostra
