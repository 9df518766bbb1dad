#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

struct ItemTableItem;
struct reqTableItem;

// What a player may use in a battle, by its row of globals: "req_heal_1;0.2" is what it costs, and the share of health
// that it gives.
struct BattleItem {
  static constexpr const char* kRevive = "PVE_ITEM_HALFREVIVE";  // calls a fallen hero back

  explicit BattleItem(const char* globalsKey);

  const char* const key;
  const reqTableItem* price = nullptr;
  const ItemTableItem* item = nullptr;  // none: there is no such thing
  float share = 0;

  int32_t held() const;
  bool isHeld() const;  // as many as one use takes
  void use() const;     // the service takes it; nobody waits for its answer
};

}  // namespace Ostra
