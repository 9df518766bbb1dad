#pragma once

#include <memory>
#include <string>
#include <vector>

#include "state/ReqsData.h"
#include "town/BuildingInfo.h"

namespace Ostra {

namespace HotScript::UI::Param {

// An item that the player can choose to improve a building.
struct ShowItemInfo {
  std::string ListID;
  ReqOneInfo ItemInfo;  // price
  int32_t Time = 0;     // duration in seconds
  std::string Rate;     // strength of the effect, as a text
};

struct Dialog_ChooseItemParam {
  static const inline std::string TargetParamClassName = "HotScript.GameModule.Choose.UI.Dialog_ChooseItem.Param";
  int32_t Type = 0;
  std::string Title, Context, ButtonTextOK;
  std::vector<ShowItemInfo> ItemList;
  Ref<BuildingInfo> SelectBuildInfo;
  Callback<std::string, Ref<BuildingInfo>> OnClickOK;  // called with the ListID of the chosen item and the building
};

}  // namespace HotScript::UI::Param

// Lets the player choose an item that improves a building for some time.
struct BuildingBuffCtrl {
  static void AddSpeedUpBuff(const Ref<BuildingInfo>& building);
  static void AddAttriBuff(const Ref<BuildingInfo>& building);
};

}  // namespace Ostra
