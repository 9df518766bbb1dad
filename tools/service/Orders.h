#pragma once

#include "Store.h"

namespace Ostra {

// What players want to pay for: rows of the table pay.
class Orders {
public:
  explicit Orders(Store& store) : store_(store) {}

  int64_t add(int64_t player, std::string_view item);  // only his last ones stay open
  std::string pay(int64_t order, int64_t player);      // once: what he gets then. Empty: he has no such order

private:
  Store& store_;
};

}  // namespace Ostra
