#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "heroes/HeroHelper.h"
#include "heroes/LineupHelper.h"
#include "heroes/PlayerHeroData.h"
#include "ui/Screens.h"

namespace Ostra {

// Knows how strong somebody was when it was made, and tells the player once that has changed:
//
//   const CombatPowerTracker might = CombatPowerTracker::ofHero(id);
//   ...
//   might.tell();
class CombatPowerTracker {
public:
  static CombatPowerTracker ofHero(int64_t id) {  // as an attacker. Nobody hears of one who is gone by then
    return CombatPowerTracker([id]() -> std::optional<int32_t> {
      const auto hero = GameData::PlayerHeroData::Instance().GetDataByKey(id);
      if (!hero) return {};
      return HeroHelper::GetHeroBattleValue(*hero, BattleLineupType::Attack);
    });
  }
  static CombatPowerTracker ofLineup(BattleLineupType lineup) {
    return CombatPowerTracker([lineup] { return LineupHelper::GetLineupBattleValue(lineup); });
  }

  void tell() const {
    const std::optional<int32_t> now = combatPower_();
    if (before_ && now) screens().ShowCombatPowerChange(0, *before_, *now);
  }

private:
  using Might = std::function<std::optional<int32_t>()>;  // none: he isn't there
  explicit CombatPowerTracker(Might combatPower) : combatPower_(std::move(combatPower)), before_(combatPower_()) {}

  Might combatPower_;
  std::optional<int32_t> before_;
};

}  // namespace Ostra
