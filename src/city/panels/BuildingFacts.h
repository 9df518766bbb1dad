#pragma once

#include <memory>
#include <string>
#include <vector>

#include "drawing/Texture.h"
#include "values/NotNull.h"

namespace Ostra {

class BuildingData;

// A figure of a building, and what its next level makes of it.
struct BuildingFact {
  std::string name, now, next;   // next: empty when it stays as it is
  std::shared_ptr<Sprite> icon;  // of what comes with the next level

  static std::vector<BuildingFact> of(const NotNull<BuildingData>& record);
  // What may be built besides when the town hall has its next level: each with how many more.
  static std::vector<BuildingFact> unlocked(const NotNull<BuildingData>& record);
  static std::vector<BuildingFact> broughtBy(int32_t hallLevel);
};

}  // namespace Ostra
