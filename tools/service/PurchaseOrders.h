#pragma once

#include "ServiceDatabase.h"

namespace Ostra {

// Orders for purchases with real money. The text of an order contains the id of a row in the table pay, and a signature
// for the player. So it can't be forged, and is stored only when it is paid.
class PurchaseOrders {
public:
  explicit PurchaseOrders(ServiceDatabase& database) : database_(database) {}

  std::string add(int64_t player, std::string_view item);
  // Pays an order and returns the id of its row in the table pay; empty: the player has no such unpaid order.
  std::string pay(std::string_view order, int64_t player);

private:
  std::string sealOf(int64_t player, std::string_view order);

  ServiceDatabase& database_;
};

}  // namespace Ostra
