#pragma once

#include <vector>

#include "core/Singletons.h"
#include "units/BaseObject.h"
#include "world/Random.h"

namespace Ostra {

// The units of a scene, in the order in which they came, and in that order they act: once a fixed step. What is seen of
// them follows from frame to frame. It stands at the root of each map.
class SceneUnits : public SingleTon<SceneUnits> {
public:
  using Unit = Ref<GameBattle::BaseObject>;

  void Add(Unit unit);
  const std::vector<Unit>& units() const { return units_; }  // some may be gone
  Random& random() { return random_; }                       // of all that they decide

  void onCreated() override;
  void onFixedStep() override;
  void onFrame() override;

private:
  std::vector<Unit> units_;
  Random random_;
};

}  // namespace Ostra
