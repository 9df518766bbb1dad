#pragma once

#include <vector>

#include "buildings/CityScreenParams.h"
#include "heroes/LineupData.h"
#include "objects/Component.h"
#include "values/Value.h"

namespace Ostra {

class InternalHeroPos;
class InternalHeroPosState;

// Shows the heroes of a lineup in their slots. The player can tap a hero to see its details, or drag a hero to another
// slot. Each kind of lineup has a derived class.
class LineupEditor : public Component {
public:
  std::vector<Ref<InternalHeroPos>> HeroPos;  // one for each lineup slot; element i is for slot i + 1
  Ref<InternalHeroPosState> PosState;         // template of the markers; null: slots without a hero have no marker
  BattleLineupType targetLineupType = BattleLineupType::Attack;

  // Index of the slot that the player last tapped, dragged a hero to, or chose to change in the details dialog. In the
  // arena and in drills, the next chosen hero gets this slot.
  int32_t clickHeroIndex = 0;
  int32_t dragIndex = -1;  // index of the slot from which the player is dragging a hero; -1: none
  bool ifDrag = false;     // the finger has moved since it touched the hero

  virtual void refreshHeros();

  void onStart() override;
  void onDestroyed() override;

protected:
  using Hero = std::shared_ptr<HeroData>;
  using Details = HotScript::UI::Param::Dialog_HeroDetailInfoUIParam;

  Hero heroAt(int32_t place) const;
  // Called when the player wants to replace the hero in the details dialog. `place` contains the index of the hero's
  // slot.
  void OnChangeClickPos(const ValueList& place) { clickHeroIndex = static_cast<int32_t>(place.at(0).whole()); }

  virtual bool acceptsTouches() const { return true; }
  virtual bool isOpen(int32_t place) const { return true; }  // false: the slot is locked
  virtual void tapLocked(int32_t place) {}
  virtual void tapFree(int32_t place) = 0;
  virtual void describe(Details& hero) const = 0;  // sets the actions that the details dialog offers
  // Exchanges two heroes in the lineup, and tells the server. If `other` is null, moves the hero to the free slot
  // `place`.
  virtual void exchange(const HeroData& hero, const HeroData* other, int32_t place);

private:
  void initPosState();
  void loadHeroes();

  void handleOnPress(bool isDown);
  void handleOnPressDown();
  void handleOnPressUp();
  void handleOnDrag(vec2 delta);
  void dropOn(int32_t place);
  void endDrag();
  void clickHeroPos(int32_t index);
  int32_t placeBelowFinger() const;
  void handleOnUpdate_LineupData(BattleLineupType key, const GameData::LineupVO&);

  // Earliest times of the next press and release. An earlier touch only ends the drag.
  double nextPress_ = 0, nextRelease_ = 0;
};

}  // namespace Ostra
