#pragma once

#include <string>
#include <vector>

#include "state/DefInstance.h"
#include "state/ReqsData.h"
#include "values/Callback.h"

namespace Ostra {

struct reqTableItem;

// The standard dialogs that show things. Those that only say something are the screen manager's own.
struct ItemDialogs {
  static void BoxAward(
      const std::string& title, bool isCanGet, const reqTableItem& reward, Callback<> onTake, const std::string& tips);
  static void BoxAward(const std::string& title, bool isCanGet, const std::vector<QDNWDef::DefReq>& reward,
      Callback<> onTake, const std::string& tips);

  // A question: what something gives, and what it costs. With the force state 2 it can't be done.
  static void ItemSupply(const std::string& title, const std::string& context, std::vector<CostModel> icons,
      std::vector<CostModel> costs, const std::string& contextEX, Callback<> onOK, Callback<> onRefresh,
      const std::string& okText, int32_t forceState);
};

}  // namespace Ostra
