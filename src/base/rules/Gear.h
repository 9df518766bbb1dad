#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "rules/Step.h"

namespace Ostra {
struct Equipment_advanceTableItem;
struct EquipmentTableItem;
struct FragmentTableItem;
struct heroTableItem;
struct unitTableItem;
}  // namespace Ostra

// What heroes lead and wear: where it fits, and how it grows.
namespace Ostra::rules {

// What a hero must have reached to wear something in one of his places. Each place takes one type of equipment.
struct GearPlace {
  int32_t type = 0;
  int32_t level = 0, awakenings = 0;
};
std::vector<GearPlace> gearPlaces(const heroTableItem& hero);

// What makes the whole of fragments: universal ones stand in for some. None: there aren't enough.
std::vector<Price> fragmentsFor(const FragmentTableItem& whole, int32_t held, int32_t universal);

// The player's own armour makes all his heroes stronger: by its numbers, so many times.
constexpr float armourFactor(int32_t level, int32_t stars) {  // of the place where it is worn
  return 1 + 0.05f * static_cast<float>(level - 1) + 0.1f * static_cast<float>(stars);
}

constexpr int32_t armourFragments(int32_t needed) { return needed / 2; }  // of a piece that is broken up

constexpr size_t kSoldiersToEvolve = 3;  // of one quality, who become one of the next

class GearGrowth {
public:
  explicit GearGrowth(const TableSource& tables) : tables_(tables) {}

  NextStep soldierLevel(const unitTableItem& soldier) const;
  NextStep speciality(const unitTableItem& soldier) const;  // another one
  const unitTableItem* soldierAt(std::string_view clientName, int32_t level) const;
  std::vector<const unitTableItem*> evolved(int32_t quality) const;  // who can come of three of this quality

  NextStep equipmentLevel(const EquipmentTableItem& kind, int32_t level) const;
  NextStep equipmentStar(const EquipmentTableItem& kind, int32_t stars) const;
  // Equipment has places for specialities: the star at which each opens, 0, 1, 3, 3.
  std::vector<int32_t> specialityStars(int32_t quality) const;
  int32_t specialityPlaces(const EquipmentTableItem& kind, int32_t stars) const;  // that are open
  // Others in all of them but the locked ones, which make it dearer.
  NextStep specialities(const EquipmentTableItem& kind, int32_t stars, int32_t locked) const;

  // Where the player himself wears armour: the places rise, whatever he wears there.
  NextStep armourLevel(int32_t level) const;
  NextStep armourStar(int32_t stars) const;

private:
  struct Kind {  // of equipment, as far as it matters here
    int32_t quality, mostLevels, mostStars;
    std::string_view token;
  };
  static Kind kindOf(const EquipmentTableItem& row);
  static Kind armour() { return {0, 60, 5, "Gold"}; }
  const Equipment_advanceTableItem* atStar(const Kind& kind, int32_t stars) const;
  NextStep level(const Kind& kind, int32_t level) const;
  NextStep star(const Kind& kind, int32_t stars) const;

  const TableSource& tables_;
};

}  // namespace Ostra::rules
