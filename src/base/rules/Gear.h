#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "rules/UpgradeTerms.h"

namespace Ostra {
struct Equipment_advanceTableItem;
struct EquipmentTableItem;
struct FragmentTableItem;
struct heroTableItem;
struct unitTableItem;
}  // namespace Ostra

// Soldiers that heroes lead and equipment that they wear: slots, upgrades and their prices.
namespace Ostra::rules {

// An equipment slot of a hero, and the level and awakenings that unlock it. Each slot takes one type of equipment.
struct UnlockableGearSlot {
  int32_t type = 0;
  int32_t level = 0, awakenings = 0;

  bool isOpen(int32_t heroLevel, int32_t heroAwakenings) const {
    return heroLevel >= level && heroAwakenings >= awakenings;
  }
};
std::vector<UnlockableGearSlot> gearSlots(const heroTableItem& hero);

// Returns the fragments that the player pays for a hero, a soldier, an item or a piece of equipment or armour; empty if
// the player has too few. Universal fragments replace missing ones, up to a limit from the table Fragment.
std::vector<Price> fragmentsFor(const FragmentTableItem& whole, int32_t held, int32_t universal);

// The player's own armour strengthens all the player's heroes. Returns the factor by which `level` and `stars` raise
// the stats of a piece. Both belong to the slot in which the piece is worn.
constexpr float armourFactor(int32_t level, int32_t stars) {
  return 1 + 0.05f * static_cast<float>(level - 1) + 0.1f * static_cast<float>(stars);
}

// Returns the fragments that the player gets for a dismantled piece. `needed`: fragments from which a piece is made.
constexpr int32_t armourFragments(int32_t needed) { return needed / 2; }

bool canBeLed(const unitTableItem& soldier, int32_t heroLevel);  // the hero's level is high enough to lead it

// Number of soldiers of the same quality that are merged into a soldier of the next quality.
constexpr size_t kSoldiersToEvolve = 3;

class GearUpgradeRules {
public:
  explicit GearUpgradeRules(const TableProvider& tables) : tables_(tables) {}

  NextUpgrade soldierLevel(const unitTableItem& soldier) const;
  NextUpgrade speciality(const unitTableItem& soldier) const;  // replaces the speciality by a random one
  const unitTableItem* soldierAt(std::string_view clientName, int32_t level) const;
  // Returns the possible results of merging three soldiers of this quality.
  std::vector<const unitTableItem*> evolved(int32_t quality) const;

  NextUpgrade equipmentLevel(const EquipmentTableItem& kind, int32_t level) const;
  NextUpgrade equipmentStar(const EquipmentTableItem& kind, int32_t stars) const;
  // Returns the star levels that open the speciality slots of a piece of equipment, such as 0, 0, 2, 4.
  std::vector<int32_t> specialityStars(int32_t quality) const;
  int32_t specialitySlots(const EquipmentTableItem& kind, int32_t stars) const;  // number of open speciality slots
  // Replaces the specialities of a piece of equipment by random ones. The player can keep `locked` of them, but pays
  // more.
  NextUpgrade specialities(const EquipmentTableItem& kind, int32_t stars, int32_t locked) const;

  // The player's own armour: upgrades belong to the slot, not to the piece that is worn in it.
  NextUpgrade armourLevel(int32_t level) const;
  NextUpgrade armourStar(int32_t stars) const;

private:
  struct EquipmentColumns {  // columns of the equipment tables that upgrades depend on
    int32_t quality, mostLevels, mostStars;
    std::string_view token;
  };
  static EquipmentColumns columnsOf(const EquipmentTableItem& row);
  static EquipmentColumns armour() { return {0, 60, 5, "Gold"}; }
  const Equipment_advanceTableItem* atStar(const EquipmentColumns& kind, int32_t stars) const;
  NextUpgrade level(const EquipmentColumns& kind, int32_t level) const;
  NextUpgrade star(const EquipmentColumns& kind, int32_t stars) const;

  const TableProvider& tables_;
};

}  // namespace Ostra::rules
