#pragma once

#include <string>

#include "objects/Alignment.h"
#include "values/Callback.h"

// Parameters of the standard dialogs in the script module. Each record names the script class that receives its values.
namespace Ostra::HotScript::UI::Param {

struct Dialog_MessageUIParam {
  static const inline std::string TargetParamClassName = "HotScript.GameModule.MessageUI.UI.Dialog_MessageUI.Param";
  enum class DialogTypeEnum : int32_t { Alert = 1, Confirm = 2 };

  DialogTypeEnum DialogType = {};
  std::string Title, Context;
  Alignment ContentTextAnchor = Alignment::MiddleCenter;
  std::string ButtonTextOK, ButtonTextCancel;  // texts of the buttons; empty: the default texts
  bool IsCloseOnClickConfirm = false;          // true: OnClickOK is also called if the dialog closes without an answer
  bool IsBeAgainst = false;                    // true: the dialog also shows the time until the player can log in again
  int32_t SpaceSecond = 0;                     // seconds between calls of OnRefreshByTime; 0: never
  Callback<> OnRefreshByTime;
  Callback<> OnClickOK;           // called if DialogType is Alert
  Callback<bool> OnClickConfirm;  // called if DialogType is Confirm; true: the player clicked OK
};

struct Dialog_MessageUI_01Param {
  static const inline std::string TargetParamClassName = "HotScript.GameModule.MessageUI.UI.Dialog_MessageUI_01.Param";
  std::string Title, Context;
  Alignment ContentTextAnchor = Alignment::UpperLeft;
  std::string ButtonTextOK, ButtonTextCancel;
  Callback<> OnClickOK;
  Callback<bool> OnClickConfirm;
};

struct Panel_DriftMessageParam {
  static const inline std::string TargetParamClassName = "HotScript.GameModule.MessageUI.UI.Panel_DriftMessage.Param";
  std::string Context;
};

struct Dialog_CombatPowerChangeParam {
  static const inline std::string TargetParamClassName =
      "HotScript.GameModule.CombatPowerChange.UI.Dialog_CombatPowerChange.Param";
  int32_t ShowType = 0;
  int32_t OldCombatPower = 0, NewCombatPower = 0;
};

}  // namespace Ostra::HotScript::UI::Param
