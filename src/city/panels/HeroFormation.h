#pragma once

#include <vector>

#include "buildings/CityScreenParams.h"
#include "heroes/LineupData.h"
#include "objects/Component.h"
#include "values/Value.h"

namespace Ostra {

class InternalHeroPos;
class InternalHeroPosState;

// A lineup as heroes on their places. A tap shows the hero, or offers others for a free place; a finger drags him to
// another one, where he changes places with whoever stands there. The class of each lineup says what is its own.
class HeroFormation : public Component {
public:
  std::vector<Ref<InternalHeroPos>> HeroPos;  // by attack index, which counts from 1
  Ref<InternalHeroPosState> PosState;         // copied for each place; none: a free one shows nothing
  BattleLineupType targetLineupType = BattleLineupType::Attack;

  int32_t clickHeroIndex = 0;  // the place that was tapped last, dropped on, or is to get another hero
  int32_t dragIndex = -1;      // whose hero the finger holds; -1: nobody's
  bool ifDrag = false;         // it has moved since

  virtual void refreshHeros();

  void onStart() override;
  void onDestroyed() override;

protected:
  using Hero = std::shared_ptr<HeroData>;
  using Details = HotScript::UI::Param::Dialog_HeroDetailInfoUIParam;

  Hero heroAt(int32_t place) const;
  // The details dialog may show another hero than the tapped one: it says whose place the next chosen hero takes.
  void OnChangeClickPos(const ValueList& place) { clickHeroIndex = static_cast<int32_t>(place.at(0).whole()); }

  virtual bool isInSight() const { return true; }            // else fingers mean something else
  virtual bool isOpen(int32_t place) const { return true; }  // heroes may stand there
  virtual void tapLocked(int32_t place) {}
  virtual void tapFree(int32_t place) = 0;
  virtual void describe(Details& hero) const = 0;  // what may be done with him
  // The service hears of it, and the lineup changes. Without another hero he moves to the free place.
  virtual void exchange(const HeroData& hero, const HeroData* other, int32_t place);

private:
  void initPosState();
  void loadHeroes();

  void handleOnPress(bool isDown);
  void handleOnPressDown();
  void handleOnPressUp();
  void handleOnDrag(vec2 delta);
  void dropOn(int32_t place);
  void letGo();
  void clickHeroPos(int32_t index);
  int32_t placeBelowFinger() const;
  void handleOnUpdate_LineupData(BattleLineupType key, const GameData::LineupVO&);

  double nextPress_ = 0, nextRelease_ = 0;  // those that come sooner don't count
};

}  // namespace Ostra
