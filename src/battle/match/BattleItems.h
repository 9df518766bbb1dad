#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

struct ItemTableItem;
struct reqTableItem;

// An item that the player can use in a battle. It is defined by a row of the table globals. The row's text, such as
// "req_heal_1;0.2", contains the price and the share of the maximum health that the item restores.
struct BattleItem {
  static constexpr const char* kRevive = "PVE_ITEM_HALFREVIVE";  // revives a dead hero

  explicit BattleItem(const char* globalsKey);

  const char* const key;
  const reqTableItem* price = nullptr;
  const ItemTableItem* item = nullptr;  // null: the tables have no such item
  float share = 0;

  int32_t ownedCount() const;
  bool isAvailable() const;  // the player has enough of this item for one use
  void use() const;          // tells the service that the item was used, without waiting for an answer
};

}  // namespace Ostra
