#pragma once

#include "panels/HeroFormation.h"
#include "panels/InternalHeroPos.h"
#include "values/Value.h"

namespace Ostra {

// Whoever stands there looks at his opponent.
class PerformingHeroPos : public InternalHeroPos {
protected:
  vec3 Turn() const override { return {0, 180, 0}; }
};

// The lineup for the drill, and opposite it who is fought next.
class PerformingHeroCtrl : public HeroFormation {
public:
  std::vector<Ref<Object>> EnemyHeroPos;  // by attack index, which counts from 1
  bool IsCanLineUp = true;                // a moment after another choice: the second tap of a double one doesn't count

  PerformingHeroCtrl() { targetLineupType = BattleLineupType::Performing; }
  void refreshHeros() override;
  void onStart() override;
  void onDestroyed() override;
  void AllowLineUp() { IsCanLineUp = true; }

protected:
  void tapFree(int32_t place) override;
  void describe(Details& hero) const override { hero.ShowChangeBtn = true; }
  void exchange(const HeroData& hero, const HeroData* other, int32_t place) override;

private:
  void OnSelectBattleCard(const ValueList& hero);
  void OnRefreshHeroInfo(const ValueList&) { refreshHeros(); }
  void OnShowEnemyHeros(const ValueList&) { showEnemies(); }
  void handleOnChange();  // the service has told of the season
  void showEnemies();

  Subscription news_;
  std::vector<Ref<Object>> enemies_;
};

}  // namespace Ostra
