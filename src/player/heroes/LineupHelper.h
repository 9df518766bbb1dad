#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "heroes/HeroData.h"

namespace Ostra {

// Finds the heroes of a lineup, and puts heroes into lineups.
class LineupHelper {
public:
  using Hero = std::shared_ptr<HeroData>;

  static std::vector<Hero> GetHeroDataList(BattleLineupType type);  // in the lineup's order
  static Hero GetHeroDataByAttackIndex(BattleLineupType type, int32_t attackIndex);
  static int32_t GetLineupBattleValue(BattleLineupType type);
  static bool IsHasHeroListID(BattleLineupType type, std::string_view heroListID);
  static bool CheckHeroModelInList(BattleLineupType type, std::string_view heroListID) {
    return IsHasHeroListID(type, heroListID);
  }

  // If UpdateTargetLineupAndOtherLineup removes or replaces a hero in one lineup, it may do so in the other lineups for
  // attack, defence and arena, too. These functions check whether that is necessary, or change the other lineups.
  static bool CheckHeroInOtherLineup(BattleLineupType type, int64_t heroGuid);
  static bool CheckHeroUpdateLineup(const HeroData& up, const HeroData& down, BattleLineupType type);
  static void RemoveHeroAtOtherLineup(BattleLineupType type, int64_t heroGuid);
  static void UpdateHeroAtOtherLineup(const HeroData& up, const HeroData& down, BattleLineupType type);
  // Puts a hero into a position of the lineup, and changes the other lineups if necessary. Does nothing if the hero is
  // already in the lineup. `guid` 0: clears the position.
  static void UpdateTargetLineupAndOtherLineup(BattleLineupType type, int64_t guid, int32_t pos);
};

}  // namespace Ostra
