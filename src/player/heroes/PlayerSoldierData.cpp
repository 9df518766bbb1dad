#include "heroes/PlayerSoldierData.h"

#include <algorithm>

#include "rules/HeroAndGearCapacity.h"
#include "state/GameRules.h"
#include "state/PlayerDataReset.h"
#include "tables/unitTableItem.h"

namespace Ostra::GameData {

const PlayerDataReset kSoldierRecord = PlayerDataReset::of<PlayerSoldierData>();

DataOperateResult PlayerSoldierData::Add(const int64_t& key, std::shared_ptr<SoldierModel> soldier) {
  if (ContainsKey(key)) return DataOperateResult::HasItem;
  if (NotNull(soldier)->tableSoldier) marks.AddMark(soldier->tableSoldier->ClientName);
  return DataDictionary::Add(key, std::move(soldier));
}

DataOperateResult PlayerSoldierData::Remove(const int64_t& key) {
  if (const auto soldier = GetDataByKey(key)) soldier->IsNewGet(false);
  return DataDictionary::Remove(key);
}

bool PlayerSoldierData::CheckHousingNum(int32_t addNum) const {
  return rules::HeroAndGearCapacity{GameUtility::townHallRow()}.hasRoom("Uni", Length(), addNum);
}

std::vector<std::shared_ptr<SoldierModel>> PlayerSoldierData::GetItemsByLevel(int32_t level) const {
  std::vector<std::shared_ptr<SoldierModel>> found;
  std::ranges::copy_if(
      GetAllValues(), std::back_inserter(found), [&](const auto& soldier) { return soldier->levels == level; });
  return found;
}

int32_t PlayerSoldierData::GetSameSoldierCount(const std::string& listID) const {
  return static_cast<int32_t>(std::ranges::count_if(GetAllValues(),
      [&](const auto& soldier) { return soldier->tableSoldier && soldier->tableSoldier->ListID == listID; }));
}

const MemberTable<PlayerSoldierData> kPlayerSoldierData = {
    DictionaryMembers<PlayerSoldierData>{},
    Members<&PlayerSoldierData::Instance, &PlayerSoldierData::marks, &PlayerSoldierData::CheckHousingNum,
        &PlayerSoldierData::GetItemsByLevel, &PlayerSoldierData::GetSameSoldierCount>{},
};

}  // namespace Ostra::GameData
