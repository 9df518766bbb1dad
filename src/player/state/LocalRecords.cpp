#include "state/LocalRecords.h"

#include "core/Session.h"

namespace Ostra {

namespace LocalData::SubLocalData {

using GameData::EditBuildData, GameData::EditHeroData, GameData::LocalEditData;

namespace {

// Returns an entry from one of a layout's lists. If an id occurs twice, returns the first.
template <class T>
T* find(EditModelItem& record, std::vector<T> LocalEditData::*list, int32_t key, int64_t guid) {
  LocalEditData* const layout = record.EditDataList.find(std::to_string(key));
  if (!layout) return nullptr;
  for (T& entry : layout->*list)
    if (entry.instanceId == guid) return &entry;
  return nullptr;
}

template <class T>
void change(
    EditModelItem& record, std::vector<T> LocalEditData::*list, int32_t key, int64_t guid, int32_t x, int32_t y) {
  T* entry = find(record, list, key, guid);
  if (!entry) {
    entry = &(record.GetEditDataByKey(key).*list).emplace_back();
    entry->instanceId = guid;
  }
  entry->x = x;
  entry->y = y;
}

template <class T>
void remove(EditModelItem& record, std::vector<T> LocalEditData::*list, int32_t key, int64_t guid) {
  const T* const entry = find(record, list, key, guid);
  if (!entry) return;
  std::vector<T>& entries = record.GetEditDataByKey(key).*list;
  entries.erase(entries.begin() + (entry - entries.data()));
}

}  // namespace

EditModelItem::EditModelItem() { Param = {session().userId(), LocalDataType::EditModelState, {}}; }

LocalEditData& EditModelItem::GetEditDataByKey(int32_t key) { return EditDataList[std::to_string(key)]; }
std::vector<EditHeroData>& EditModelItem::GetEditHeroGroupListByKey(int32_t key) {
  return EditHeroGroupList[std::to_string(key)];
}

EditBuildData* EditModelItem::GetBuildData(int32_t key, int64_t guid) {
  return find(*this, &LocalEditData::EditBuildList, key, guid);
}
void EditModelItem::ChangeBuildData(int32_t key, int64_t guid, int32_t x, int32_t y) {
  change(*this, &LocalEditData::EditBuildList, key, guid, x, y);
}
void EditModelItem::RemoveBuildData(int32_t key, int64_t guid) {
  remove(*this, &LocalEditData::EditBuildList, key, guid);
}
EditHeroData* EditModelItem::GetHeroData(int32_t key, int64_t guid) {
  return find(*this, &LocalEditData::EditHeroList, key, guid);
}
void EditModelItem::ChangeHeroData(int32_t key, int64_t guid, int32_t x, int32_t y) {
  change(*this, &LocalEditData::EditHeroList, key, guid, x, y);
}
void EditModelItem::RemoveHeroData(int32_t key, int64_t guid) {
  remove(*this, &LocalEditData::EditHeroList, key, guid);
}

const MemberTable<HeroAutoSkillItem, LocalDataItem> kHeroAutoSkillItem =
    Members<&HeroAutoSkillItem::NoAutoInfo, &HeroAutoSkillItem::AutoSkillType>{};

const MemberTable<NewStatusItem, LocalDataItem> kNewStatusItem = Members<&NewStatusItem::NewStatusInfo_StringValue,
    &NewStatusItem::NewStatusInfo_LongValue, &NewStatusItem::NewStatusInfo_IntValue>{};

const MemberTable<ReadNoticeItem, LocalDataItem> kReadNoticeItem = Members<&ReadNoticeItem::IdList>{};

const MemberTable<CurOpenBanqueItem, LocalDataItem> kCurOpenBanqueItem = Members<&CurOpenBanqueItem::IsCurOpenBanque>{};

const MemberTable<PlayerActivityRedHitItem, LocalDataItem> kPlayerActivityRedHitItem =
    Members<&PlayerActivityRedHitItem::IdDic, &PlayerActivityRedHitItem::IsChangeDic>{};

const MemberTable<EditModelItem, LocalDataItem> kEditModelItem =
    Members<&EditModelItem::EditDataList, &EditModelItem::EditHeroGroupList>{};

}  // namespace LocalData::SubLocalData

const EnumTable<BattleHeroSkillTypeAutoType> kBattleHeroSkillTypeAutoType =
    Members<BattleHeroSkillTypeAutoType::BATTLE_HERO_SKILL_TYPE_AUTO_ALL,
        BattleHeroSkillTypeAutoType::BATTLE_HERO_SKILL_TYPE_AUTO_NO,
        BattleHeroSkillTypeAutoType::BATTLE_HERO_SKILL_TYPE_AUTO_SET>{};

namespace GameData {

const MemberTable<EditBuildData> kEditBuildData =
    Members<&EditBuildData::instanceId, &EditBuildData::codename, &EditBuildData::x, &EditBuildData::y>{};

const MemberTable<EditHeroData> kEditHeroData =
    Members<&EditHeroData::instanceId, &EditHeroData::x, &EditHeroData::y>{};

const MemberTable<LocalEditData> kLocalEditData =
    Members<&LocalEditData::IsEdit, &LocalEditData::EditBuildList, &LocalEditData::EditHeroList>{};

}  // namespace GameData
}  // namespace Ostra
