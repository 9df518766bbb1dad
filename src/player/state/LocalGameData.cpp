#include "state/LocalGameData.h"

#include <algorithm>

#include "core/EventHelper.h"

namespace Ostra::GameData {

namespace {

using LocalData::SubLocalData::NewStatusItem;

// The record has a separate list for each type of id.
auto& idsOf(NewStatusItem& record, const std::string&) { return record.NewStatusInfo_StringValue; }
auto& idsOf(NewStatusItem& record, int64_t) { return record.NewStatusInfo_LongValue; }
auto& idsOf(NewStatusItem& record, int32_t) { return record.NewStatusInfo_IntValue; }

}  // namespace

template <class Id>
void NewStatusData::AddNewStatus(const std::string& kind, const Id& id) {
  auto& ids = idsOf(*loadedData(), id)[kind];
  if (std::ranges::find(ids, id) == ids.end()) ids.push_back(id);
  Save();
  EventHelper::Do(onNewStatusChange, kind);
}

template <class Id>
void NewStatusData::DeleteNewStatus(const std::string& kind, const Id& id) {
  if (auto* const ids = idsOf(*loadedData(), id).find(kind); ids && std::erase(*ids, id) > 0) Save();
  EventHelper::Do(onNewStatusChange, kind);
}

template <class Id>
bool NewStatusData::GetNewStatus(const std::string& kind, const Id& id) const {
  const auto* const ids = idsOf(*loadedData(), id).find(kind);
  return ids && std::ranges::find(*ids, id) != ids->end();
}

template void NewStatusData::AddNewStatus(const std::string&, const std::string&);
template void NewStatusData::AddNewStatus(const std::string&, const int64_t&);
template void NewStatusData::AddNewStatus(const std::string&, const int32_t&);
template void NewStatusData::DeleteNewStatus(const std::string&, const std::string&);
template void NewStatusData::DeleteNewStatus(const std::string&, const int64_t&);
template void NewStatusData::DeleteNewStatus(const std::string&, const int32_t&);
template bool NewStatusData::GetNewStatus(const std::string&, const std::string&) const;
template bool NewStatusData::GetNewStatus(const std::string&, const int64_t&) const;
template bool NewStatusData::GetNewStatus(const std::string&, const int32_t&) const;

int32_t NewStatusData::GetNewStatusNumByType(const std::string& kind) const {
  const auto count = [&](const auto& lists) {
    const auto* const ids = lists.find(kind);
    return ids ? ids->size() : 0;
  };
  const NewStatusItem& record = data();
  return static_cast<int32_t>(count(record.NewStatusInfo_StringValue) + count(record.NewStatusInfo_LongValue) +
                              count(record.NewStatusInfo_IntValue));
}

void NewStatusData::DeleteAllNewStatusByType(const std::string& kind) {
  NewStatusItem& record = *loadedData();
  record.NewStatusInfo_StringValue.erase(kind);
  record.NewStatusInfo_LongValue.erase(kind);
  record.NewStatusInfo_IntValue.erase(kind);
  Save();
  EventHelper::Do(onNewStatusChange, kind);
}

bool AutoSkillData::GetBattleAutoSkill(int64_t heroGuid) const {
  return std::ranges::find(data().NoAutoInfo, heroGuid) == data().NoAutoInfo.end();
}

void AutoSkillData::SetBattleAutoSkill(int64_t heroGuid, bool isAuto) {
  std::vector<int64_t>& heroes = loadedData()->NoAutoInfo;
  if (!isAuto)
    heroes.push_back(heroGuid);
  else if (const auto found = std::ranges::find(heroes, heroGuid); found != heroes.end())
    heroes.erase(found);
  Save();
}

void AutoSkillData::SetBattleAllAutoSkill(BattleHeroSkillTypeAutoType type) {
  loadedData()->AutoSkillType = type;
  Save();
}

void EditModelData::ChangeBuildData(int32_t key, int64_t guid, int32_t x, int32_t y) {
  loadedData()->ChangeBuildData(key, guid, x, y);
  Save();
}
void EditModelData::RemoveBuildData(int32_t key, int64_t guid) {
  loadedData()->RemoveBuildData(key, guid);
  Save();
}
void EditModelData::ChangeHeroData(int32_t key, int64_t guid, int32_t x, int32_t y) {
  loadedData()->ChangeHeroData(key, guid, x, y);
  Save();
}
void EditModelData::RemoveHeroData(int32_t key, int64_t guid) {
  loadedData()->RemoveHeroData(key, guid);
  Save();
}

bool ReadNoticeItemData::IsRead(int32_t id) const {
  return std::ranges::find(data().IdList, id) != data().IdList.end();
}
void ReadNoticeItemData::AddId(int32_t id) {
  if (IsRead(id)) return;
  loadedData()->IdList.push_back(id);
  Save();
}
void ReadNoticeItemData::DeleteId(int32_t id) {
  if (std::erase(loadedData()->IdList, id) > 0) Save();
}
void ReadNoticeItemData::DeleteAllId() {
  loadedData()->IdList.clear();
  Save();
}

void CurOpenBanqueData::IsCurOpenBanque(bool isOpen) {
  loadedData()->IsCurOpenBanque = isOpen;
  Save();
}

const MemberTable<AutoSkillData> kAutoSkillData = Members<&AutoSkillData::Instance, &AutoSkillData::GetBattleAutoSkill,
    &AutoSkillData::SetBattleAutoSkill, &AutoSkillData::GetBattleAllAutoSkill, &AutoSkillData::SetBattleAllAutoSkill>{};

const MemberTable<EditModelData> kEditModelData =
    Members<&EditModelData::Instance, &EditModelData::GetEditDataByKey, &EditModelData::GetEditHeroGroupListByKey,
        &EditModelData::GetBuildData, &EditModelData::ChangeBuildData, &EditModelData::RemoveBuildData,
        &EditModelData::GetHeroData, &EditModelData::ChangeHeroData, &EditModelData::RemoveHeroData>{};

const MemberTable<ReadNoticeItemData> kReadNoticeItemData =
    Members<&ReadNoticeItemData::Instance, &ReadNoticeItemData::AddId, &ReadNoticeItemData::DeleteId,
        &ReadNoticeItemData::DeleteAllId, &ReadNoticeItemData::IsRead>{};

const MemberTable<CurOpenBanqueData> kCurOpenBanqueData = Members<&CurOpenBanqueData::Instance,
    taking<>(&CurOpenBanqueData::IsCurOpenBanque), taking<bool>(&CurOpenBanqueData::IsCurOpenBanque)>{};

// Tries each type of id, because scripts have only one integer type.
static bool isNew(const NewStatusData& badges, const std::string& kind, const Value& id) {
  if (id.is<std::string>()) return badges.GetNewStatus(kind, id.as<std::string>());
  return badges.GetNewStatus(kind, id.whole()) || badges.GetNewStatus(kind, static_cast<int32_t>(id.whole()));
}
static void addNew(NewStatusData& badges, std::string kind, Value id) {
  if (id.is<std::string>()) return badges.AddNewStatus(kind, id.as<std::string>());
  badges.AddNewStatus(kind, id.whole());
}
static void deleteNew(NewStatusData& badges, std::string kind, Value id) {
  if (id.is<std::string>()) return badges.DeleteNewStatus(kind, id.as<std::string>());
  const auto shortId = static_cast<int32_t>(id.whole());
  if (badges.GetNewStatus(kind, shortId)) badges.DeleteNewStatus(kind, shortId);
  badges.DeleteNewStatus(kind, id.whole());
}
static void setNew(NewStatusData& badges, std::string kind, Value id, bool isMarked) {
  if (badges.IsInit() && isMarked != isNew(badges, kind, id)) (isMarked ? addNew : deleteNew)(badges, kind, id);
}

const MemberTable<NewStatusType> kNewStatusType =
    Members<&NewStatusType::BagItem, &NewStatusType::SpoilItem, &NewStatusType::ExploreItem,
        &NewStatusType::NoticeAlreadyReadItem, &NewStatusType::HeroItem, &NewStatusType::SoldierItem,
        &NewStatusType::EquipmentItem, &NewStatusType::HeroFragmentItem, &NewStatusType::SoldierFragmentItem,
        &NewStatusType::EquipmentFragmentItem, &NewStatusType::ArmorFragmentItem, &NewStatusType::BuildUnlockType,
        &NewStatusType::FeatLevelUpTalentNewStatus, &NewStatusType::SuperGift, &NewStatusType::CheckedSuperGift>{};

const MemberTable<NewStatusData> kNewStatusData = {
    Members<&NewStatusData::Instance, &NewStatusData::onNewStatusChange, &NewStatusData::GetNewStatusNumByType,
        &NewStatusData::DeleteAllNewStatusByType>{},
    {"GetNewStatus", &isNew},
    {"SetNewStatus", &setNew},
    {"AddNewStatus", &addNew},
    {"DeleteNewStatus", &deleteNew},
};

}  // namespace Ostra::GameData
