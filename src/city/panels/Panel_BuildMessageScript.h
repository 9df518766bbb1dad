#pragma once

#include <vector>

#include "canvas/Text.h"
#include "town/BuildingMenu.h"

namespace Ostra {

struct buildingsTableItem;

// The menu over the selected building. It shows the available actions, or the buttons that confirm or cancel a new
// building.
class Panel_BuildMessageScript : public BuildingMenu {
public:
  struct ButtonInfo {
    std::string Name;  // key of the action, see BuildingUIBottomButtonIManager
    std::string Icon, NameID;
  };

  // Scale of the menu when the camera is nearest and when it is farthest.
  static constexpr float MAX_UI_SCALE = 1, MIN_UI_SCALE = 0.6f;

  Ref<Object> CreateGroup, EditGroup, BottomButtonGroup;
  Ref<Text> Text_Name, Text_Lv;

  void SetFollowBuilding(Ref<BuildingInfo> building) override;
  void SetFollowTransform(Ref<Object> owner, vec3 offset);
  void SetCreateMode(bool value, Ref<BuildingInfo> info) override;
  void SetEditMode(bool value, const std::string& name, int32_t level, Ref<BuildingInfo> info) override;
  void SetActive(bool value) override { KvLib::BaseWidget::SetActive(value); }
  void UpdatePos() override;
  void ButtonDisable(bool isTrue, const std::string& name) override;
  Ref<BuildingInfo> Building_info() const override { return building_info; }
  void OnUIEvent_BuildUIClick(Ref<Object> sender);

  static std::vector<ButtonInfo> ReorganizeButtonInfo(const BuildingInfo& building);

  // These functions return whether the player can place another hero, decoration or building. If not, the shop stays
  // closed after a placement.
  static bool IsCanPutHero();
  static bool IsCanPutDecorate();
  static bool IsCanPutBuildByCategory(std::string_view category);
  // Returns whether the player holds the first entry of the price, and all of its items.
  static bool IsBuildResEnough(const buildingsTableItem& row);

  void onCreated() override;
  void onFrame() override { UpdatePos(); }

private:
  void init() override;
  void SetBottomButton();
  void confirm();
  void cancel();
  static void goOnShopping(const BuildingData& placed);

  Ref<Object> ownerTransform_;
  vec3 offset_{0};
  Ref<BuildingInfo> building_info;
};

}  // namespace Ostra
