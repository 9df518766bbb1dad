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

// Bonds: what a hero gains while certain others stand in its lineup, or while it wears certain equipment.
class HeroFateHelper {
public:
  static constexpr size_t kFates = rules::kFates;

  struct UnLockFateStruct {
    std::string heroListID, fateCondition, fateEffect;  // rows of hero, hero_fate and Effect
  };
  enum class HeroLineOrFateType : int32_t { None = 0, Line = 1, Fate = 3 };

  // For each fate of the hero's row the lineups in which it holds.
  static std::array<BattleLineupType, kFates> GetHeroFateInfo(const HeroData& hero);
  static std::vector<UnLockFateStruct> getUnlockedFate(const HeroData& hero, BattleLineupType lineType);
  static std::vector<UnLockFateStruct> GetTargetHeroFate(  // those that name the target
      const HeroData& hero, const HeroData& target, BattleLineupType lineType);

  static void FillHeroFate(std::string_view heroListID, std::vector<const hero_fateTableItem*>& rows);  // that need it
  static bool HasTargetFate(const heroTableItem& row, std::string_view fateListID);

  // Whether such a hero stands in the attack lineup, or is named by a fate of one that does and isn't left out.
  static HeroLineOrFateType GetHeroLineOrFateType(
      std::string_view heroListID, const std::vector<std::shared_ptr<HeroData>>& excluded = {});
};

}  // namespace Ostra
