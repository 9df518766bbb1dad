#pragma once

#include "panels/InternalHeroPos.h"
#include "panels/LineupEditor.h"
#include "values/Value.h"

namespace Ostra {

class ArenaHeroPos : public InternalHeroPos {};

// Shows the player's lineup for the arena, so that the player can change it.
class ArenaHeroCtrl : public LineupEditor {
public:
  ArenaHeroCtrl() { targetLineupType = BattleLineupType::Arena; }
  void onStart() override;

protected:
  void tapFree(int32_t place) override;
  void describe(Details& hero) const override;

private:
  void OnSelectBattleCard(const ValueList& hero);
  void OnRemoveBattleCard(const ValueList& hero);
  void OnRefreshHeroInfo(const ValueList&) { refreshHeros(); }

  Subscription listening_;
};

}  // namespace Ostra
