#pragma once

#include <string>

#include "ui/UIParams.h"

// Parameters with which the client opens screens of the module. Nothing reads TargetParamClassName so far.
namespace Ostra::HotScript::UI::Param {

enum class ShopType : int32_t { Item, Mystety, Honor, Resource };

struct Dialog_MasteryUpgradeParam {
  static const inline std::string TargetParamClassName =
      "HotScript.GameModule.Hero.UI.Dialog_MasteryUpgrade.Dialog_MasteryUpgradeParam";
  int64_t HeroID = 0;
  std::string MasteryListID;
};

struct Dialog_MessageUseParam {
  static const inline std::string TargetParamClassName =
      "HotScript.GameModule.MessageUI.UI.Dialog_MessageUse.MessageUseParam";
  std::string tipsLanguage;
  std::string tokListId;
};

struct Dialog_NoticeParam {
  static const inline std::string TargetParamClassName = "HotScript.GameModule.Notice.UI.Dialog_Notice.Param";
  std::string Json;
};

struct Panel_AltarParam {
  static const inline std::string TargetParamClassName = "HotScript.GameModule.Altar.UI.Panel_Altar.Param";
  int32_t Page = 0;
  std::string ListID;
};

struct Panel_ConversationParam {
  static const inline std::string TargetParamClassName = "HotScript.GameModule.PlayerGuide.UI.Panel_Conversation.Param";
  int32_t GroupID = 0;
  Callback<> OnFinished;
};

struct Panel_FeatParam {
  static const inline std::string TargetParamClassName =
      "HotScript.GameModule.Feat.UI.Panel_Feat.Panel_FeatScript/Param";
  int32_t Page = 0;
};

struct Panel_NormalShopParam {
  static const inline std::string TargetParamClassName = "HotScript.GameModule.Shop.UI.Panel_NormalShop.Param";
  Param::ShopType ShopType = Param::ShopType::Item;
  int32_t OpenStyle = 0;
};

struct Panel_PreludeScriptParam {
  static const inline std::string TargetParamClassName =
      "HotScript.GameModule.Prelude.UI.Panel_Prelude.Panel_PreludeScriptParam";
  int32_t ShowType = 0;
  std::string BgName;
  std::string PreludeText;
  std::string Mp4Name;
};

struct Panel_ShopParam {
  static const inline std::string TargetParamClassName = "HotScript.GameModule.Shop.UI.Panel_Shop.Panel_ShopParam";
  int32_t Page = 0;
  std::string ListID;
  int32_t ContinueType = 1;
};

struct Panel_WorldMapParam {
  enum class WorldMapShowType : int32_t { PVE };

  static const inline std::string TargetParamClassName =
      "HotScript.GameModule.WorldMap.UI.Panel_WorldMap.Panel_WorldMapScript/Param";
  WorldMapShowType ShowType = WorldMapShowType::PVE;
  std::string UnlockMissionListID;
  std::string MoveToMissionListID;
  bool IsClick = false;
};

}  // namespace Ostra::HotScript::UI::Param
