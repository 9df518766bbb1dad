#pragma once

#include <vector>

#include "units/UnitPart.h"

namespace Ostra {

// Walking of a unit in a city. If something is built in the unit's way, the unit searches for a new path. Positions are
// game coordinates.
class UnitWalk : public UnitPart {
public:
  float speed = 0.75f;  // cells per second

  vec2 place() const;
  void PutAt(vec2 place);     // moves the unit immediately, to the height of the ground
  void PutAt(vec3 position);  // like PutAt(vec2), but takes world coordinates
  bool GoTo(vec2 goal);       // false: there is no path, or the unit is already at the goal
  bool IsWalking() const { return !turningPoints_.empty(); }

  void onUpdate() override;
  void StartAI(bool isStart) override;
  void ResetPath() override { turningPoints_.clear(); }

private:
  void reactToGroundChanges();
  bool isAtHome() const;
  bool turnTo(vec2 direction);

  std::vector<vec2> turningPoints_;  // remaining turning points of the path; the last element is the next point
  // Version of the PathGrid for which the path was last checked. None: the path must be checked again, because the unit
  // may have been moved.
  std::optional<uint32_t> knownGridVersion_;
};

}  // namespace Ostra
