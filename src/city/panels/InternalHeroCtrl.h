#pragma once

#include "panels/LineupEditor.h"
#include "values/Value.h"

namespace Ostra {

// The lineup for attacks, which is shown in the town hall.
class InternalHeroCtrl : public LineupEditor {
public:
  void onCreated() override;
  void onDestroyed() override;

protected:
  bool acceptsTouches() const override;
  bool isOpen(int32_t place) const override;
  // Tells the player which official rank unlocks the slot, and opens the screen of the ranks.
  void tapLocked(int32_t place) override;
  void tapFree(int32_t place) override;
  void describe(Details& hero) const override { hero.ShowChangeBtn = true; }

private:
  void handleOnLineDownBattleCard(const ValueList& hero);
  void OnRefrshHeroInfo(const ValueList&);
  void refreshWithBars(std::string uiID);
  void OnShowBloodUI(const ValueList& isShown);

  Subscription scriptEvents_, rankChanges_;
};

}  // namespace Ostra
