#include "rules/UpgradeTerms.h"

#include "tables/reqTableItem.h"

namespace Ostra::rules {

std::vector<Price> pricesOf(const TableProvider& tables, std::string_view reqListID) {
  if (reqListID.empty()) return {};
  const reqTableItem* const row = tables.get<reqTableItem>().find(reqListID);
  if (!row) throw Error("The table req has no row '{}'", reqListID);
  std::vector<Price> prices;
  for (int32_t i = 0; i < row->ResTypeNum; ++i)
    prices.push_back({row->GetResCatalogByIndex(i), row->GetResTypeByIndex(i), row->GetResNumByIndex(i)});
  return prices;
}

}  // namespace Ostra::rules
