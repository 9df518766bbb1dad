#pragma once

#include "Store.h"

namespace Ostra {

// Orders of players for rows of the table pay. The text of an order contains the row and a signature for the
// player. So it can't be forged, and needs to be stored only when it is paid.
class PurchaseOrders {
public:
  explicit PurchaseOrders(Store& store) : store_(store) {}

  std::string add(int64_t player, std::string_view item);
  // Pays an order and returns its row; empty: the player has no such unpaid order.
  std::string pay(std::string_view order, int64_t player);

private:
  std::string sealOf(int64_t player, std::string_view order);

  Store& store_;
};

}  // namespace Ostra
