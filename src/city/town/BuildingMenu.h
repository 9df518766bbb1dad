#pragma once

#include <string>

#include "town/BuildingInfo.h"
#include "ui/BaseWidget.h"

namespace Ostra {

// The menu with the buttons over the selected building. Panel_BuildMessageScript implements it.
class BuildingMenu : public KvLib::BaseWidget {
public:
  static constexpr const char *OK = "Button_OK", *Cancel = "Button_Cancel", *Rotate = "Button_Rotate";

  static Ref<BuildingMenu> Instance();  // null: the screen of the menu is closed

  virtual void SetFollowBuilding(Ref<BuildingInfo> building) = 0;
  // Shows the buttons for placing a new building; `value` false: hides the menu.
  virtual void SetCreateMode(bool value, Ref<BuildingInfo> info) = 0;
  virtual void SetEditMode(bool value, const std::string& name, int32_t level, Ref<BuildingInfo> info) = 0;
  void SetActive(bool value) override = 0;
  virtual void UpdatePos() = 0;
  // `isTrue` true: enables the button, in spite of the function's name.
  virtual void ButtonDisable(bool isTrue, const std::string& name) = 0;
  virtual Ref<BuildingInfo> Building_info() const = 0;

  void onCreated() override;
};

}  // namespace Ostra
