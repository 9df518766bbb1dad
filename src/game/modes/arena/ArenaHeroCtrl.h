#pragma once

#include "panels/InternalHeroPos.h"
#include "panels/LineupEditor.h"
#include "values/Value.h"

namespace Ostra {

class ArenaHeroPos : public InternalHeroPos {};

// The lineup that defends the player's rank in the arena.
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
