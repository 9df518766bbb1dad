#pragma once

#include <memory>
#include <string>

#include "buildings/BuildingTypes.h"
#include "values/Json.h"

namespace Ostra {

class BuildingData;

namespace BuildHelper {

// In which table a code name and a level stand.
BuildingDataType GetBuildingDataType(const std::string& codeName, int32_t level);
// Its row there; empty when it has none.
std::string GetListID(BuildingDataType kind, const std::string& codeName, int32_t level);

// One building of another player's city. None when no building has that name and level; a malformed entry throws.
std::shared_ptr<BuildingData> BattleJsonDataToBuildingData(const Json& jsonData);

// The altar of a hero, and back: the highest bit differs.
int64_t HeroGUIDToBuildGUID(int64_t heroGUID);

std::string GetShenqiTargetSkillBasicListID(const BuildingData& BuildData);  // empty: it has none

}  // namespace BuildHelper
}  // namespace Ostra
