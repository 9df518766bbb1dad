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

// One place of the formation: a hero on his altar, a free place, or one that is still locked.
class InternalHeroPos : public Component {
public:
  Callback<int32_t> OnClick;  // with its index; a locked place has none
  Ref<InternalHeroPosState> PosState;
  int32_t index = 0;
  BattleLineupType LineType = BattleLineupType::Attack;  // whose place it is
  std::shared_ptr<BuildingData> heroBuildData;
  Ref<Object> hero;  // the altar with him on it
  Ref<GameBattle::BaseObject> heroModel;

  void RefreshHeroInfo(int32_t index, const std::shared_ptr<BuildingData>& data);  // none: nobody stands here
  void RefreshLockState(int32_t pos);
  void RefrshUIInfo();                    // who he is stands over him
  void Exchange(InternalHeroPos& other);  // who stands there; each glides to his new place
  void HeroPosReset();                    // he glides back

  vec3 Middle() const;             // where he stands
  void DragTo(vec3 ground) const;  // holds him there
  bool IsBelow(const Ray& ray) const;

protected:
  virtual vec3 Turn() const { return vec3(0); }  // of who stands there

private:
  void show(int32_t marker);
  void removeHero();
  void makeHero();
};

}  // namespace Ostra
