#pragma once

#include "Store.h"

namespace Ostra {

// What players want to pay for: rows of the table pay. An order says itself whose it is and what for, under the
// service's seal. So nothing is kept of it until it is paid, and no other order can take its place.
class Orders {
public:
  explicit Orders(Store& store) : store_(store) {}

  std::string add(int64_t player, std::string_view item);
  std::string pay(std::string_view order, int64_t player);  // once: what he gets then. Empty: he has no such order

private:
  std::string sealOf(int64_t player, std::string_view order);

  Store& store_;
};

}  // namespace Ostra
