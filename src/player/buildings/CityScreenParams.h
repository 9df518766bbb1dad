#pragma once

#include <memory>
#include <string>
#include <vector>

#include "buildings/BuildingData.h"
#include "heroes/HeroData.h"
#include "heroes/LineupData.h"
#include "state/ReqsData.h"
#include "values/Callback.h"

// Parameters of screens that contain data of heroes, buildings or costs. Others are in hotscript/ScreenParams.h.
namespace Ostra::HotScript::UI::Param {

struct Dialog_GateRepairParam {
  static const inline std::string TargetParamClassName =
      "HotScript.GameModule.GateRepair.UI.Dialog_GateRepair.Dialog_GateRepairParam";
  std::shared_ptr<BuildingData> BuildData;
  int32_t ItemIndex = 0;
};

struct Dialog_ObstaclesRemoveParam {
  static const inline std::string TargetParamClassName =
      "HotScript.GameModule.ObstaclesRemove.UI.Dialog_ObstaclesRemove.Dialog_ObstaclesRemoveParam";
  std::string Title, Context;
  std::vector<CostModel> CostList, HarvestList;
  Callback<> OnClickOK;
  int32_t ForceState = 0;  // 2: the OK button is disabled; other values have no effect
  std::string Missing;     // the reason why the player can't clear the obstacle; empty: the player can
};

// Parameters of a dialog that shows gains and costs with icons.
struct Dialog_IconMessageUIParam {
  static constexpr int32_t Alert = 1, Supply = 2;  // values for DialogType
  static const inline std::string TargetParamClassName = "HotScript.GameModule.MessageUI.UI.Dialog_IconMessageUI.Param";
  int32_t DialogType = 0;
  std::string Title, Context, ContextEX;
  std::vector<CostModel> IconInfoList, CostInfoList;
  std::string ButtonTextOK;
  Callback<> OnClickOK, OnRefreshCallBack;
  int32_t ForceState = 0;
};

struct Dialog_HeroFateInfoParam {
  static const inline std::string TargetParamClassName =
      "HotScript.GameModule.Hero.UI.Dialog_HeroFateInfo.Dialog_HeroFateInfoParam";
  std::shared_ptr<Ostra::HeroData> HeroData;
  bool NoMyData = false;
  BattleLineupType LineType = {};
};

struct Dialog_HeroDetailInfoUIParam {
  static const inline std::string TargetParamClassName =
      "HotScript.GameModule.Hero.UI.Dialog_HeroDetailInfoUI.Dialog_HeroDetailInfoUIParam";
  int64_t HeroGUID = 0;
  std::shared_ptr<Ostra::HeroData> HeroData;
  BattleLineupType LineType = {};
  std::vector<std::shared_ptr<Ostra::HeroData>> sortedList;
  int32_t CurIndex = 0;
  bool ShowChangeBtn = false;
  bool isNotMyData = false;
  bool ShowLinedownBtn = false;
  int32_t RightBottomIndex = 0;
};

}  // namespace Ostra::HotScript::UI::Param
