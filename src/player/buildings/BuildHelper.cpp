#include "buildings/BuildHelper.h"

#include "buildings/BuildGroups.h"
#include "buildings/BuildingData.h"
#include "core/Session.h"
#include "tables/ExcelData.h"
#include "tables/TableHelper.h"
#include "tables/UserShenqiTableItem.h"
#include "tables/buildingsTableItem.h"

namespace Ostra::BuildHelper {

namespace {

void readStoredResources(const Json& resources, BuildingData& building) {
  if (!resources.is_array()) return;
  for (const Json& resource : resources.as_array()) {
    const std::string kind = jsonText(resource.at("t"));
    if (kind == "Gold") building.stored_glod = jsonInteger<int32_t>(resource.at("m"));
    if (kind == "Elixir") building.stored_food = jsonInteger<int32_t>(resource.at("m"));
  }
}

void readBuffs(const Json& ids, BuildingData& building) {
  if (!ids.is_array()) return;
  for (const Json& id : ids.as_array()) building.AddNewBuff({jsonText(id), session().serverNow()});
}

}  // namespace

BuildingDataType GetBuildingDataType(const std::string& codeName, int32_t level) {
  const std::string key = codeName + std::to_string(level);
  if (ExcelData::HasobstaclesListID(key)) return BuildingDataType::Obstacles;
  if (ExcelData::HasdecoratesListID(key)) return BuildingDataType::Decorate;
  return ExcelData::HasClanBuildListID(key) ? BuildingDataType::ClanBuilding : BuildingDataType::Normal;
}

// Normal buildings are found by their columns for the code name and the level. In the other tables, both together are
// the id of a row.
std::string GetListID(BuildingDataType kind, const std::string& codeName, int32_t level) {
  if (kind != BuildingDataType::Normal) return codeName + std::to_string(level);
  const buildingsTableItem* const row = TableHelper::GetBuildByCodeNameAndLevel(codeName, level);
  return row ? std::string(row->ListID) : std::string();
}

std::shared_ptr<BuildingData> BattleJsonDataToBuildingData(const Json& jsonData) {
  const std::string codeName = jsonText(jsonData.at("c"));
  const auto level = jsonInteger<int32_t>(jsonData.at("l"));
  const BuildingDataType kind = GetBuildingDataType(codeName, level);
  const std::string listId = GetListID(kind, codeName, level);
  if (listId.empty()) return nullptr;

  const Json& place = jsonData.at("pos");
  auto building = std::make_shared<BuildingData>();
  building->FillFromShortData(kind, listId, jsonInteger<int32_t>(place.at("x")), jsonInteger<int32_t>(place.at("y")),
      jsonInteger<int64_t>(jsonData.at("id")), 0, "");
  readStoredResources(jsonData.at("sg"), *building);
  readBuffs(jsonData.at("buffEffectIds"), *building);
  if (building->tid == BuildTID::GATE)
    building->RecoverEndTime = TimeHelper::JavaLongTimeToDateTime(jsonInteger<int64_t>(jsonData.at("endTime")));
  if (building->Group == BuildGroupType::Shenqi) building->shenqiId = jsonText(jsonData.at("shenqiId"));
  return building;
}

int64_t HeroGUIDToBuildGUID(int64_t heroGUID) {
  return static_cast<int64_t>(static_cast<uint64_t>(heroGUID) ^ uint64_t{1} << 63);
}

std::string GetShenqiTargetSkillBasicListID(const BuildingData& BuildData) {
  if (BuildData.Group != BuildGroupType::Shenqi || !ExcelData::HasUserShenqiListID(BuildData.shenqiId)) return {};
  return std::string(ExcelData::GetUserShenqiTableItem(BuildData.shenqiId)->BuildingSkill);
}

}  // namespace Ostra::BuildHelper
