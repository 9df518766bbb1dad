#pragma once

#include <vector>

#include "core/Singletons.h"
#include "units/BaseObject.h"
#include "world/Random.h"

namespace Ostra {

// The units of a city. They act once per fixed step, in the order in which they were added. The fighters of a battle
// aren't among them: BattleScene updates those.
class SceneUnits : public SingleTon<SceneUnits> {
public:
  using Unit = Ref<GameBattle::BaseObject>;

  void Add(Unit unit);
  const std::vector<Unit>& units() const { return units_; }  // can contain destroyed units
  Random& random() { return random_; }                       // for random decisions that don't affect battles

  void onCreated() override;
  void onFixedStep() override;
  void onFrame() override;

private:
  std::vector<Unit> units_;
  Random random_;
};

}  // namespace Ostra
