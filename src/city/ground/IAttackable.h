#pragma once

#include <memory>
#include <string>
#include <vector>

#include "buildings/BuildingData.h"
#include "objects/Component.h"

namespace Ostra {

// The part of a building that the ground uses. BuildingInfo is the complete building.
class IAttackable : public Component {
public:
  std::shared_ptr<BuildingData> data;
  int64_t GUID = 0;
  int32_t A = 0, B = 0;          // x and y of the building's first cell; updated when the building is placed
  int32_t gridW = 0, gridH = 0;  // size of the footprint in cells; changes when the building is turned

  std::vector<vec2> obstacleArray;  // unused

  std::string GetTID() const { return data ? data->tid : std::string(); }
  bool IsDead() const { return data && data->is_destroy == 1; }
  // Returns whether the building is destroyed. BuildingInfo overrides this function for battles.
  virtual bool IsDie() const { return IsDead(); }
};

}  // namespace Ostra
