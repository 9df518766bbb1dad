#pragma once

#include <memory>
#include <string>
#include <vector>

#include "drawing/Texture.h"
#include "reflection/NotNull.h"

namespace Ostra {

class BuildingData;

// A stat of a building, with its values at the current and the next level. unlocked() and broughtBy() return buildings
// instead of stats.
struct BuildingFact {
  std::string name, now, next;   // `next` is empty if the value doesn't change
  std::shared_ptr<Sprite> icon;  // only for buildings that a town hall level unlocks

  static std::vector<BuildingFact> of(const NotNull<BuildingData>& record);
  // Returns the buildings that the next level of the town hall allows in addition. `now` is the number of additional
  // buildings, such as "+2". Empty for buildings other than the town hall.
  static std::vector<BuildingFact> unlocked(const NotNull<BuildingData>& record);
  // Returns the buildings that this level of the town hall allows in addition to the previous level.
  static std::vector<BuildingFact> broughtBy(int32_t hallLevel);
};

}  // namespace Ostra
