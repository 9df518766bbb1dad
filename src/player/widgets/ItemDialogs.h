#pragma once

#include <string>
#include <vector>

#include "state/DefInstance.h"
#include "state/ReqsData.h"
#include "values/Callback.h"

namespace Ostra {

struct reqTableItem;

// Opens the standard dialogs that show items. Dialogs that only have texts belong to the screen manager.
struct ItemDialogs {
  static void BoxAward(
      const std::string& title, bool isCanGet, const reqTableItem& reward, Callback<> onTake, const std::string& tips);
  static void BoxAward(const std::string& title, bool isCanGet, const std::vector<QDNWDef::DefReq>& reward,
      Callback<> onTake, const std::string& tips);

  // Asks the player a question, and shows the gains and costs. `forceState` 2: disables the OK button.
  static void ItemSupply(const std::string& title, const std::string& context, std::vector<CostModel> icons,
      std::vector<CostModel> costs, const std::string& contextEX, Callback<> onOK, Callback<> onRefresh,
      const std::string& okText, int32_t forceState);
};

}  // namespace Ostra
