#pragma once

#include <memory>

#include "buildings/BuildingData.h"
#include "heroes/LineupData.h"
#include "values/Callback.h"

namespace Ostra {

class InternalHeroPosState;

namespace GameBattle {
class BaseObject;
}

// A slot of a lineup. It shows a hero on an altar. A free or locked slot shows a marker.
class InternalHeroPos : public Component {
public:
  Callback<int32_t> OnClick;  // called with `index` when the player taps the slot; empty for a locked slot
  Ref<InternalHeroPosState> PosState;
  int32_t index = 0;
  BattleLineupType LineType = BattleLineupType::Attack;  // the lineup to which the slot belongs
  std::shared_ptr<BuildingData> heroBuildData;
  Ref<Object> hero;  // the altar with the hero; null: the slot has no hero
  Ref<GameBattle::BaseObject> heroModel;

  void RefreshHeroInfo(int32_t index, const std::shared_ptr<BuildingData>& data);  // null `data`: the slot is free
  void RefreshLockState(int32_t pos);
  void RefrshUIInfo();                    // updates the name tag
  void Exchange(InternalHeroPos& other);  // exchanges the heroes of two slots; both heroes slide to their new positions
  void HeroPosReset();                    // the hero slides back to the position of its slot

  vec3 Middle() const;             // position at which the slot's hero stands
  void DragTo(vec3 ground) const;  // moves the hero to this point while the player drags it
  bool IsBelow(const Ray& ray) const;

protected:
  virtual vec3 Turn() const { return vec3(0); }  // additional rotation of the hero, in degrees

private:
  void showMarker(int32_t marker);
  void removeHero();
  void makeHero();
};

}  // namespace Ostra
