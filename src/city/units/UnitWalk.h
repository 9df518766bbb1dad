#pragma once

#include <vector>

#include "units/UnitPart.h"

namespace Ostra {

// Walking of a unit in a city. It keeps to the walkable cells, and finds a new path if something is built in its way.
// Positions are game coordinates.
class UnitWalk : public UnitPart {
public:
  float speed = 0.75f;  // cells a second

  vec2 place() const;
  void PutAt(vec2 place);     // at once, at the height of the ground there
  void PutAt(vec3 position);  // of the world
  bool GoTo(vec2 goal);       // false: no way leads there, or it is there
  bool IsWalking() const { return !turns_.empty(); }

  void onUpdate() override;
  void StartAI(bool isStart) override;
  void ResetPath() override { turns_.clear(); }

private:
  void mindTheGround();
  bool isAtHome() const;
  bool turnTo(vec2 direction);

  std::vector<vec2> turns_;              // still to come, the next one last
  std::optional<uint32_t> knownGround_;  // none: he may have been put anywhere
};

}  // namespace Ostra
