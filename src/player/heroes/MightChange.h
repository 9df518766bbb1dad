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
//   const MightChange might = MightChange::ofHero(id);
//   ...
//   might.tell();
class MightChange {
public:
  static MightChange ofHero(int64_t id) {  // as an attacker. Nobody hears of one who is gone by then
    return MightChange([id]() -> std::optional<int32_t> {
      const auto hero = GameData::PlayerHeroData::Instance().GetDataByKey(id);
      if (!hero) return {};
      return HeroHelper::GetHeroBattleValue(*hero, BattleLineupType::Attack);
    });
  }
  static MightChange ofLineup(BattleLineupType lineup) {
    return MightChange([lineup] { return LineupHelper::GetLineupBattleValue(lineup); });
  }

  void tell() const {
    const std::optional<int32_t> now = might_();
    if (before_ && now) screens().ShowCombatPowerChange(0, *before_, *now);
  }

private:
  using Might = std::function<std::optional<int32_t>()>;  // none: he isn't there
  explicit MightChange(Might might) : might_(std::move(might)), before_(might_()) {}

  Might might_;
  std::optional<int32_t> before_;
};

}  // namespace Ostra
