#include "state/EquipmentModel.h"

#include <cmath>

#include "core/EventHelper.h"
#include "rules/Gear.h"
#include "state/JsonNeeds.h"
#include "state/LocalGameData.h"
#include "state/PlayerEquipmentData.h"
#include "tables/EquipmentTableItem.h"
#include "tables/ExcelData.h"

namespace Ostra {

namespace {

constexpr int64_t kPreviewId = 9999;

GameData::NewStatusData& badges() { return GameData::NewStatusData::Instance(); }

}  // namespace

Global<Event<>> EquipmentModel::OnBingdingHeroChange;

std::string EquipmentType::GetEquipmentTypeIcon(int32_t type) {
  return type >= 1 && type <= 4 ? fmt::format("equipmenttype_{}", type) : "";
}

EquipmentModel::Ptr EquipmentModel::FromJson(const Json& json, bool isNew) {
  const auto made = std::make_shared<EquipmentModel>();
  made->InitEquipmentModel(json);
  if (isNew) made->IsNewGet(true);
  return made;
}

EquipmentModel::Ptr EquipmentModel::FromGain(int64_t id, const std::string& codeName, const Json& extra, bool isNew) {
  const Ptr made = FromTable(codeName, 1, 0);
  made->GUID = id;
  if (made->tableEquipment) {
    if (const Json* const specialities = member(extra, "specialitys")) made->InitEquipmentSpecial(*specialities);
    made->updatePlayersEquipment();
  }
  made->IsNewGet(isNew);
  return made;
}

EquipmentModel::Ptr EquipmentModel::FromTable(const std::string& codeName, int32_t level, int32_t star) {
  const auto made = std::make_shared<EquipmentModel>();
  made->tableEquipment = ExcelData::GetEquipmentTableItem(codeName);
  made->levels = level;
  made->star = star;
  return made;
}

EquipmentModel::Ptr EquipmentModel::Preview(const std::string& codeName) {
  const Ptr made = FromTable(codeName, 1, 0);
  made->GUID = kPreviewId;
  return made;
}

void EquipmentModel::InitEquipmentModel(const Json& json) {
  GUID = needLong(json, "instanceId");
  tableEquipment = ExcelData::GetEquipmentTableItem(needText(json, "codeName"));
  if (!tableEquipment) return;
  levels = needInt(json, "level");
  star = needInt(json, "advanceCount");
  InitEquipmentSpecial(needJson(json, "speciality"));
  updatePlayersEquipment();
}

void EquipmentModel::InitEquipmentSpecial(const Json& specialities) {
  if (specialities.is_null()) return;
  for (const Json& entry : specialities.as_array()) {
    const auto id = needInt(entry, "id");
    EquipmentSpecialDic[id] = {id, needText(entry, "codeName"), needInt(entry, "status") == 1};
  }
}

void EquipmentModel::updatePlayersEquipment() {
  auto& store = GameData::PlayerEquipmentData::Instance();
  if (store.IsInit()) store.UpdateData(GUID, shared_from_this());
}

bool EquipmentModel::IsNewGet() const { return badges().IsNew(GameData::NewStatusType::EquipmentItem, GUID); }
void EquipmentModel::IsNewGet(bool isNew) {
  badges().SetNewStatus(GameData::NewStatusType::EquipmentItem, GUID, isNew);
}

void EquipmentModel::BindingHeroData(const std::shared_ptr<HeroData>& hero) {
  bindingHeroData_ = hero;
  EventHelper::Do(*OnBingdingHeroChange);
  updatePlayersEquipment();
}

std::vector<int32_t> EquipmentModel::GetAdvanceSpecialList() const {
  return rules::GearUpgradeRules(loadedTables()).specialityStars(tableEquipment ? tableEquipment->Quality : 0);
}

double EquipmentModel::CalculationEquAttrNoSpecial(std::string_view attribute, int32_t level) const {
  if (!tableEquipment) return 0;
  const auto column = [&](const std::string& name) {
    const Value value = tableEquipment->GetValue(name);
    return value ? static_cast<double>(value.as<float>()) : 0;
  };
  const std::string name(attribute);
  return std::floor(column(name) + ((level == 0 ? levels : level) - 1) * column(name + "LevelUP"));
}

}  // namespace Ostra
