#include "state/PlayerItemData.h"

#include "state/PlayerDataReset.h"

namespace Ostra::GameData {

const PlayerDataReset kItemRecord = PlayerDataReset::of<PlayerItemData>();

void PlayerItemData::AddNum(const std::string& listID, int32_t num) {
  if (!ContainsKey(listID)) {
    const auto item = std::make_shared<PropItemData>(listID, 0);
    item->SetNewChange(true);
    if (DataDictionary::Add(listID, item) != DataOperateResult::Success)
      return EventHelper::DoException("添加新Item失败:{}", listID);
  }
  const auto item = GetDataByKey(listID);
  item->AddNum(num);
  UpdateData(listID, item);
}

void PlayerItemData::RemoveNum(const std::string& listID, int32_t num) {
  const auto item = GetDataByKey(listID);
  if (!item) return EventHelper::DoException("减少物品数量时未找到:{}", listID);
  item->DeleteNum(num);
  if (item->Num() == 0) item->SetNewChange(false);
  UpdateData(listID, item);
}

int32_t PlayerItemData::GetNum(const std::string& listID) const {
  const auto item = IsInit() ? GetDataByKey(listID) : nullptr;
  return item ? item->Num() : 0;
}

DataOperateResult PlayerItemData::Add(const std::string& key, std::shared_ptr<PropItemData> value) {
  AddNum(key, NotNull(value)->Num());
  return DataOperateResult::Success;
}

const MemberTable<PlayerItemData> kPlayerItemData = {
    DictionaryMembers<PlayerItemData>{},
    Members<&PlayerItemData::Instance, &PlayerItemData::AddNum, &PlayerItemData::RemoveNum, &PlayerItemData::GetNum>{},
};

}  // namespace Ostra::GameData
