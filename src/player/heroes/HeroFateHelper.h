#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "heroes/HeroData.h"
#include "rules/HeroFormula.h"

namespace Ostra {

struct hero_fateTableItem;

// The bonds of heroes, which the code calls fates. A hero is stronger while certain heroes are in the same lineup, or
// while it wears certain equipment.
class HeroFateHelper {
public:
  static constexpr size_t kFates = rules::kFates;

  struct UnLockFateStruct {
    std::string heroListID, fateCondition, fateEffect;  // ids of rows in the tables hero, hero_fate and Effect
  };
  enum class HeroLineOrFateType : int32_t { None = 0, Line = 1, Fate = 3 };

  // For each fate of the hero, returns the lineups in which the fate is active.
  static std::array<BattleLineupType, kFates> GetHeroFateInfo(const HeroData& hero);
  static std::vector<UnLockFateStruct> getUnlockedFate(const HeroData& hero, BattleLineupType lineType);
  static std::vector<UnLockFateStruct> GetTargetHeroFate(  // returns only the fates that require `target`
      const HeroData& hero, const HeroData& target, BattleLineupType lineType);

  // Fills `rows` with the fates that require this hero.
  static void FillHeroFate(std::string_view heroListID, std::vector<const hero_fateTableItem*>& rows);
  static bool HasTargetFate(const heroTableItem& row, std::string_view fateListID);

  // Returns Line if a hero of this kind is in the attack lineup. Otherwise returns Fate if a hero in the attack lineup
  // has a fate that requires this kind. Otherwise returns None. Ignores the fates of the heroes in `excluded`.
  static HeroLineOrFateType GetHeroLineOrFateType(
      std::string_view heroListID, const std::vector<std::shared_ptr<HeroData>>& excluded = {});
};

}  // namespace Ostra
