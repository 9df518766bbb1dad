#pragma once

#include "panels/InternalHeroPos.h"
#include "panels/LineupEditor.h"
#include "values/Value.h"

namespace Ostra {

// The position of a hero in the player's drill lineup. The hero faces the opponent.
class PerformingHeroPos : public InternalHeroPos {
protected:
  vec3 Turn() const override { return {0, 180, 0}; }
};

// The player's lineup for the drill, and the next opponent's heroes opposite it.
class PerformingHeroCtrl : public LineupEditor {
public:
  std::vector<Ref<Object>> EnemyHeroPos;  // positions of the opponent's heroes; element i belongs to lineup slot i + 1
  bool IsCanLineUp = true;  // false for a moment after each choice of a hero, so that a double tap chooses only one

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
  void handleOnChange();  // called when ArenaViewModel::OnChange is raised
  void showEnemies();

  Subscription listening_;
  std::vector<Ref<Object>> enemies_;
};

}  // namespace Ostra
