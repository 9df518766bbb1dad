#pragma once

#include <span>
#include <string_view>

#include "heroes/HeroData.h"
#include "rules/HeroFormula.h"

namespace Ostra {

// Computes the stats of the player's heroes and of preset enemies. The formula is rules::HeroFormula, which the service
// uses, too. The script module can change the result.
class HeroPropertyHelper {
public:
  static std::span<const std::string_view> HeroPropertyTypes() { return kHeroStatNames; }

  static rules::HeroProgress stateOf(const HeroData& hero);
  static rules::HeroBonusSources::EquipmentPiece pieceOf(const EquipmentModel& equipment);
  // Returns the hero's soldiers and equipment. For heroes of the player, also returns the fates that are active in a
  // lineup.
  static rules::HeroBonusSources bonusesOf(const HeroData& hero, BattleLineupType lineType);

  // These functions compute the stats of a hero. The first one uses the hero's current progress, the second one the
  // progress in `state`. If the hero has no row, they log an error and return zeros.
  static HeroPropertyDic CalculationPropertyValue(const HeroData& hero, BattleLineupType lineType) {
    return CalculationPropertyValue(hero, stateOf(hero), lineType);
  }
  static HeroPropertyDic CalculationPropertyValue(
      const HeroData& hero, const rules::HeroProgress& state, BattleLineupType lineType);

  static float GetMasteryAddPropertyValue(float baseValue, int32_t level) {
    return static_cast<float>(level) * baseValue;
  }
  // Returns the bonus of all masteries for one of the five stats that grow with the level, such as "MaxHP". Returns 0
  // for other stats.
  static float GetMasteryBasicPropertyValue(
      const OrderedMap<std::string, MasteryVO>& masteryMap, std::string_view name);
  // Returns the stats that a level of resonance adds to the previous level. Null: there is no such level.
  static const HeroPropertyDic* GetMasteryGongmingAdjacentLevelAddProperty(int32_t level);
};

}  // namespace Ostra
