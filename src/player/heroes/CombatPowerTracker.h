#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "heroes/HeroHelper.h"
#include "heroes/LineupHelper.h"
#include "heroes/PlayerHeroData.h"
#include "ui/Screens.h"

namespace Ostra {

// Shows the player how an action changes the combat power of a hero or a lineup. Create it before the action:
//
//   const CombatPowerTracker combatPower = CombatPowerTracker::ofHero(id);
//   ...
//   combatPower.showChange();
class CombatPowerTracker {
public:
  // The hero's combat power in the attack lineup. A change is only shown if the player has the hero both before and
  // after the action.
  static CombatPowerTracker ofHero(int64_t id) {
    return CombatPowerTracker([id]() -> std::optional<int32_t> {
      const auto hero = GameData::PlayerHeroData::Instance().GetDataByKey(id);
      if (!hero) return {};
      return HeroHelper::GetHeroBattleValue(*hero, BattleLineupType::Attack);
    });
  }
  static CombatPowerTracker ofLineup(BattleLineupType lineup) {
    return CombatPowerTracker([lineup] { return LineupHelper::GetLineupBattleValue(lineup); });
  }

  void showChange() const {
    const std::optional<int32_t> now = combatPower_();
    if (before_ && now) screens().ShowCombatPowerChange(0, *before_, *now);
  }

private:
  using CombatPower = std::function<std::optional<int32_t>()>;  // returns none if the player doesn't have the hero
  explicit CombatPowerTracker(CombatPower combatPower)
      : combatPower_(std::move(combatPower)), before_(combatPower_()) {}

  CombatPower combatPower_;
  std::optional<int32_t> before_;
};

}  // namespace Ostra
