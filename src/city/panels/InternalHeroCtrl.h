#pragma once

#include <vector>

#include "heroes/LineupData.h"
#include "objects/Component.h"
#include "values/Value.h"

namespace Ostra {

class InternalHeroPos;
class InternalHeroPosState;

// The formation in the hall: who attacks, each on his place. A tap shows the hero, or offers others for a free place; a
// finger drags him to another one, where he changes places with whoever stands there.
class InternalHeroCtrl : public Component {
public:
  std::vector<Ref<InternalHeroPos>> HeroPos;  // by attack index, which counts from 1
  Ref<InternalHeroPosState> PosState;         // copied for each place
  BattleLineupType targetLineupType = BattleLineupType::Attack;

  int32_t clickHeroIndex = 0;  // the place that was tapped last, or dropped on
  int32_t dragIndex = -1;      // whose hero the finger holds; -1: nobody's
  bool ifDrag = false;         // it has moved since

  void refreshHeros();

  void onCreated() override;
  void onStart() override;
  void onDestroyed() override;

private:
  template <class Act>
  void eachNews(const Act& act);
  void initPosState();
  void loadHeroes();

  void handleOnPress(bool isDown);
  void handleOnPressDown();
  void handleOnPressUp();
  void handleOnDrag(vec2 delta);
  void handleOnReplaceBattleCard();
  void letGo();
  void clickHeroPos(int32_t index);
  void sayWhatOpens(int32_t index) const;
  int32_t placeBelowFinger() const;

  void handleOnUpdate_LineupData(BattleLineupType key, const GameData::LineupVO&);
  void handleOnLineDownBattleCard(const ValueList& hero);
  void OnRefrshHeroInfo(const ValueList&);
  void refreshWithBars(std::string uiID);
  void OnChangeClickPos(const ValueList& place) { clickHeroIndex = static_cast<int32_t>(place.at(0).whole()); }
  void OnShowBloodUI(const ValueList& isShown);

  double nextPress_ = 0, nextRelease_ = 0;  // those that come sooner don't count
};

}  // namespace Ostra
