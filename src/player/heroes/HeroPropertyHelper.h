#pragma once

#include <span>
#include <string_view>

#include "heroes/HeroData.h"
#include "rules/HeroFormula.h"

namespace Ostra {

// The statistics of the player's heroes, and of preset enemies. The formula is rules::HeroFormula, which the service
// reckons by as well; the script module adds what it knows of.
class HeroPropertyHelper {
public:
  static std::span<const std::string_view> HeroPropertyTypes() { return kHeroStatNames; }

  static rules::HeroState stateOf(const HeroData& hero);
  static rules::Support::Piece pieceOf(const EquipmentModel& equipment);
  // What the hero leads and wears, and the fates that hold in a lineup.
  static rules::Support supportOf(const HeroData& hero, BattleLineupType lineType);

  // As the hero stands, or would stand in another state. All zeros, and reported, when it has no row.
  static HeroPropertyDic CalculationPropertyValue(const HeroData& hero, BattleLineupType lineType) {
    return CalculationPropertyValue(hero, stateOf(hero), lineType);
  }
  static HeroPropertyDic CalculationPropertyValue(
      const HeroData& hero, const rules::HeroState& state, BattleLineupType lineType);

  static float GetMasteryAddPropertyValue(float baseValue, int32_t level) {
    return static_cast<float>(level) * baseValue;
  }
  // What all masteries together give to one of the five stats that grow; 0 for any other.
  static float GetMasteryBasicPropertyValue(
      const OrderedMap<std::string, MasteryVO>& masteryMap, std::string_view name);
  // What a level of resonance gives beyond the one before it. None when there is no such level.
  static const HeroPropertyDic* GetMasteryGongmingAdjacentLevelAddProperty(int32_t level);
};

}  // namespace Ostra
