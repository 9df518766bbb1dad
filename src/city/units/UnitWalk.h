#pragma once

#include <vector>

#include "units/UnitPart.h"

namespace Ostra {

// Walking of a unit in a city. It keeps to the walkable cells, and finds a new path if something is built in its way.
// Positions are game coordinates.
class UnitWalk : public UnitPart {
public:
  float speed = 0.75f;  // cells per second

  vec2 place() const;
  void PutAt(vec2 place);     // immediately, at the height of the ground
  void PutAt(vec3 position);  // world coordinates
  bool GoTo(vec2 goal);       // false: there is no path, or the unit is there already
  bool IsWalking() const { return !turns_.empty(); }

  void onUpdate() override;
  void StartAI(bool isStart) override;
  void ResetPath() override { turns_.clear(); }

private:
  void mindTheGround();
  bool isAtHome() const;
  bool turnTo(vec2 direction);

  std::vector<vec2> turns_;  // remaining turning points; the last one is next
  // Version of the ground for which the path is valid; none: the unit may have been moved.
  std::optional<uint32_t> knownGround_;
};

}  // namespace Ostra
