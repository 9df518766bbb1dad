#pragma once

#include <memory>
#include <string>
#include <vector>

#include "buildings/BuildingData.h"
#include "objects/Component.h"

namespace Ostra {

// What the ground knows of a building that stands on it; all else is BuildingInfo's.
class IAttackable : public Component {
public:
  std::shared_ptr<BuildingData> data;
  int64_t GUID = 0;
  int32_t A = 0, B = 0;          // the cell on which it was set last
  int32_t gridW = 0, gridH = 0;  // its footprint as it is turned now

  std::vector<vec2> obstacleArray;  // quarters of cells, counted from its own, that units cross only when they must

  std::string GetTID() const { return data ? data->tid : std::string(); }
  bool IsDead() const { return data && data->is_destroy == 1; }
  virtual bool IsDie() const { return IsDead(); }  // its unit in a battle is
};

}  // namespace Ostra
