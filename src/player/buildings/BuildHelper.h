#pragma once

#include <memory>
#include <string>

#include "buildings/BuildingTypes.h"
#include "values/Json.h"

namespace Ostra {

class BuildingData;

namespace BuildHelper {

// Returns the type of the building with this code name and level. The type decides which table has the building's row.
BuildingDataType GetBuildingDataType(const std::string& codeName, int32_t level);
// Returns the id of the building's row in the table of this kind. For normal buildings, returns an empty text if there
// is no such row.
std::string GetListID(BuildingDataType kind, const std::string& codeName, int32_t level);

// Reads a building of the city that is attacked in a battle. Returns null if the tables don't have it. Throws if the
// entry is malformed.
std::shared_ptr<BuildingData> BattleJsonDataToBuildingData(const Json& jsonData);

// Returns the id of a hero's altar, or the hero's id for the id of an altar. The two differ only in the highest bit.
int64_t HeroGUIDToBuildGUID(int64_t heroGUID);

// If the building shows an artefact, returns the id of the artefact's skill. Otherwise returns an empty text.
std::string GetShenqiTargetSkillBasicListID(const BuildingData& BuildData);

}  // namespace BuildHelper
}  // namespace Ostra
