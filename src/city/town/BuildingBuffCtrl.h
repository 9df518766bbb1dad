#pragma once

#include <memory>
#include <string>
#include <vector>

#include "state/ReqsData.h"
#include "town/BuildingInfo.h"

namespace Ostra {

namespace HotScript::UI::Param {

// One of the items that the player chooses from.
struct ShowItemInfo {
  std::string ListID;
  ReqOneInfo ItemInfo;  // what it costs
  int32_t Time = 0;     // how long it works, in seconds
  std::string Rate;     // how much it does, as a text
};

struct Dialog_ChooseItemParam {
  static const inline std::string TargetParamClassName = "HotScript.GameModule.Choose.UI.Dialog_ChooseItem.Param";
  int32_t Type = 0;
  std::string Title, Context, ButtonTextOK;
  std::vector<ShowItemInfo> ItemList;
  Ref<BuildingInfo> SelectBuildInfo;
  Callback<std::string, Ref<BuildingInfo>> OnClickOK;  // with the ListID of the chosen one
};

}  // namespace HotScript::UI::Param

// Lets the player choose an item that makes a building better for a while.
struct BuildingBuffCtrl {
  static void AddSpeedUpBuff(const Ref<BuildingInfo>& building);
  static void AddAttriBuff(const Ref<BuildingInfo>& building);
};

}  // namespace Ostra
