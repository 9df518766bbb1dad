#pragma once

#include "ServiceDatabase.h"

namespace Ostra {

// Orders for purchases with real money: rows of the table pay. The text of an order contains the row and a signature
// for the player. So it can't be forged, and is stored only when it is paid.
class PurchaseOrders {
public:
  explicit PurchaseOrders(ServiceDatabase& database) : database_(database) {}

  std::string add(int64_t player, std::string_view item);
  // Pays an order and returns its row; empty: the player has no such unpaid order.
  std::string pay(std::string_view order, int64_t player);

private:
  std::string sealOf(int64_t player, std::string_view order);

  ServiceDatabase& database_;
};

}  // namespace Ostra
