#include "Orders.h"

namespace Ostra {

int64_t Orders::add(int64_t player, std::string_view item) {
  constexpr int64_t kOpen = 20;
  Store::Query made(store_, "INSERT INTO orders (player, item, isPaid) VALUES (?, ?, 0) RETURNING id", player, item);
  made.next();
  const int64_t order = made.number(0);
  made.next();
  store_.run(
      "DELETE FROM orders WHERE player = ? AND isPaid = 0 AND id NOT IN "
      "(SELECT id FROM orders WHERE player = ? AND isPaid = 0 ORDER BY id DESC LIMIT ?)",
      player, player, kOpen);
  return order;
}

std::string Orders::pay(int64_t order, int64_t player) {
  Store::Query paid(
      store_, "UPDATE orders SET isPaid = 1 WHERE id = ? AND player = ? AND isPaid = 0 RETURNING item", order, player);
  if (!paid.next()) return {};
  std::string item(paid.text(0));
  paid.next();
  return item;
}

}  // namespace Ostra
