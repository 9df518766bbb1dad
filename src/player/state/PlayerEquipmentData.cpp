#include "state/PlayerEquipmentData.h"

#include <algorithm>

#include "rules/HeroAndGearCapacity.h"
#include "state/CityHooks.h"
#include "state/GameRules.h"
#include "state/PlayerDataReset.h"
#include "tables/EquipmentTableItem.h"

namespace Ostra::GameData {

const PlayerDataReset kEquipmentRecord = PlayerDataReset::of<PlayerEquipmentData>();

DataOperateResult PlayerEquipmentData::Add(const int64_t& key, std::shared_ptr<EquipmentModel> value) {
  if (ContainsKey(key)) return DataOperateResult::HasItem;
  if (NotNull(value)->tableEquipment) marks.AddMark(value->tableEquipment->ListID);
  return DataDictionary::Add(key, std::move(value));
}

DataOperateResult PlayerEquipmentData::Remove(const int64_t& key) {
  if (const auto piece = GetDataByKey(key)) piece->IsNewGet(false);
  return DataDictionary::Remove(key);
}

bool PlayerEquipmentData::CheckHousingNum(int32_t addNum) const {
  return rules::HeroAndGearCapacity{GameUtility::townHallRow()}.hasRoom("Equ", Length(), addNum);
}

int32_t PlayerEquipmentData::GetSameEquipmentCount(const std::string& listID) const {
  return static_cast<int32_t>(std::ranges::count_if(GetAllValues(),
      [&](const auto& piece) { return piece->tableEquipment && piece->tableEquipment->ListID == listID; }));
}

const MemberTable<PlayerEquipmentData> kPlayerEquipmentData = {
    DictionaryMembers<PlayerEquipmentData>{},
    Members<&PlayerEquipmentData::Instance, &PlayerEquipmentData::CheckHousingNum,
        &PlayerEquipmentData::GetSameEquipmentCount, &PlayerEquipmentData::marks>{},
};

}  // namespace Ostra::GameData
