#include "heroes/FeatTalentData.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "reflection/NotNull.h"
#include "rules/Feats.h"
#include "state/BuffContainer.h"
#include "state/HintSystemManager.h"
#include "state/LocalGameData.h"
#include "state/PlayerData.h"
#include "state/PlayerDataReset.h"
#include "state/ReqsData.h"
#include "state/UnlockFunctionHelper.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/Feat_talentTableItem.h"
#include "tables/Globals.h"
#include "world/Log.h"

namespace Ostra {

const PlayerDataReset kTalentRecord({.clear = [] { FeatTalentData::Instance().ResetTalent(); }});

namespace {

constexpr const char* kTalents = "Button_tianfu";

int32_t levelOf(std::string_view action) {
  const auto talent = FeatTalentData::Instance().Find(std::string(action));
  return talent ? talent->CurLevel : 0;
}

int32_t featLevel() { return GameData::PlayerData::Instance().FeatLevel(); }

}  // namespace

// --- One talent.

FeatTalentModel::FeatTalentModel(std::string name, std::vector<const Feat_talentTableItem*> rows)
    : TalentName(std::move(name)), TalentType(rows.at(0)->Type), data_list(std::move(rows)) {}

bool FeatTalentModel::IsMaxLevel() {
  CurLevel = std::min(CurLevel, GetMaxLevel());
  return CurLevel == GetMaxLevel();
}

const Feat_talentTableItem& FeatTalentModel::GetCurTalent() const {
  return *data_list[static_cast<size_t>(std::clamp(CurLevel, 1, GetMaxLevel()) - 1)];
}
const Feat_talentTableItem* FeatTalentModel::GetNextTalent() const {
  return CurLevel < GetMaxLevel() ? data_list[static_cast<size_t>(CurLevel)] : nullptr;
}

int32_t FeatTalentModel::GetFeatLevel() const { return GetCurTalent().Feat_level; }
int32_t FeatTalentModel::GetPosIndex() const { return GetCurTalent().Column; }
bool FeatTalentModel::IsUnFeatLevel() const { return featLevel() < GetFeatLevel(); }
std::string FeatTalentModel::GetNeedTalentName(int32_t index) const {
  return GetCurTalent().GetUnlock_talent_ID_ByIndex(index);
}
int32_t FeatTalentModel::GetNeedTalentLevel(int32_t index) const {
  return GetCurTalent().GetUnlock_talent_level_ByIndex(index);
}

int32_t FeatTalentModel::GetUsedTalentPoint() const {
  int32_t points = 0;
  for (const Feat_talentTableItem* row : data_list)
    if (row->Level <= CurLevel) points += row->Talent_cost;
  return points;
}

bool FeatTalentModel::IsLock() const {
  if (CurLevel >= 1) return false;
  for (int32_t i = 0; i < Feat_talentTableItem::Unlock_talent_ID_Count(); ++i) {
    const std::string name = GetNeedTalentName(i);
    if (name.empty()) continue;
    const auto needed = FeatTalentData::Instance().Find(name);
    if (!needed) {
      Log::info("find FeatTalentData is null !{}", name);
      return false;
    }
    if (needed->CurLevel < GetNeedTalentLevel(i)) return true;
  }
  return false;
}

void FeatTalentModel::SetInfo(const Json& data) { CurLevel = jsonInteger<int32_t>(data.at("currtFinishCount")); }

// --- The tree.

FeatTalentData::FeatTalentData() {
  MaxTalentColumn = Globals::number("FEAT_TALENT_COLUMN");
  GameData::PlayerData::Instance().OnFeatLevelUp += {this, &FeatTalentData::handleOnFeatLevelUp};
  auto& buffs = GameData::ServerBuffData::Instance();
  buffs.OnAddBuff += {this, &FeatTalentData::handleOnBuff};
  buffs.OnRemoveBuff += {this, &FeatTalentData::handleOnBuff};
  buffs.OnLoad += {this, &FeatTalentData::findRunningLaw};

  OrderedMap<std::string, std::vector<const Feat_talentTableItem*>> rows;
  for (const Feat_talentTableItem& row : ExcelData::GetFeat_talentDic()) rows[row.Action].push_back(&row);
  for (const auto& [name, levels] : rows) {
    const auto talent = std::make_shared<FeatTalentModel>(name, levels);
    talents_[name] = talent;
    if (talent->TalentType == FeatTalentModel::FEAT_TALENT_TYPE_LAW) FeatLawtDic[name] = talent;

    const int32_t level = talent->GetFeatLevel();
    auto group = std::ranges::lower_bound(FeatLevelTalentList, level, {}, &FeatTalentLevelModel::CurLevel);
    if (group == FeatLevelTalentList.end() || group->CurLevel != level)
      group = FeatLevelTalentList.insert(group, {level, {}});
    group->FeatLevelTalentList.push_back(name);
  }
}

std::shared_ptr<FeatTalentModel> FeatTalentData::Find(const std::string& name) const {
  const auto* const found = talents_.find(name);
  return found ? *found : nullptr;
}

void FeatTalentData::SetTalentLevelInfo(const std::string& name, const std::string& level) {
  if (const auto talent = Find(name)) talent->CurLevel = jsonInteger<int32_t>(Json(level));
  GetUsedTalentPoint();
  EventHelper::Do(OnUpdate);
}

void FeatTalentData::GetUsedTalentPoint() { UsePalentPoint = rules::spentTalentPoints(loadedTables(), levelOf); }

int32_t FeatTalentData::GetTalentPoint() const {
  return rules::talentPointsLeft(loadedTables(), featLevel(), UsePalentPoint);
}

void FeatTalentData::ResetTalent() {
  for (const auto& [name, talent] : talents_) talent->CurLevel = 0;
  GetUsedTalentPoint();
  FeatLawRunName.clear();
  EventHelper::Do(OnUpdate);
}

bool FeatTalentData::CheckHasCanAddTalent() const {
  return std::ranges::any_of(talents_, [&](const auto& entry) {
    FeatTalentModel& talent = *entry.second;
    const Feat_talentTableItem& row = talent.GetCurTalent();
    return !talent.IsLock() && !talent.IsUnFeatLevel() && !talent.IsMaxLevel() && row.Talent_cost <= GetTalentPoint() &&
           Holdings::IsHaveCostReq(row.Talent_cost_req, 1);
  });
}

std::string FeatTalentData::CheckFeatTalentLock() const { return UnlockFunctionHelper::LockTextIdOfRank(kTalents); }
std::string FeatTalentData::CheckFeatEventLock() const {
  return UnlockFunctionHelper::LockTextIdOfRank("Button_goverment");
}
std::string FeatTalentData::CheckFeatLawLock() const { return UnlockFunctionHelper::LockTextIdOfRank("Button_faling"); }

void FeatTalentData::handleOnFeatLevelUp() {
  if (!UnlockFunctionHelper::IsUnlock(kTalents)) return;
  GameData::NewStatusData::Instance().AddNewStatus(GameData::NewStatusType::FeatLevelUpTalentNewStatus, 0);
}

void FeatTalentData::findRunningLaw() {
  const auto& buffs = GameData::ServerBuffData::Instance();
  const auto works = [&](const Feat_talentTableItem* level) {
    return buffs.GetByBuffListID(level->Buff_ID) != nullptr;
  };
  FeatLawRunName.clear();
  for (const auto& [name, law] : FeatLawtDic)
    if (std::ranges::any_of(law->data_list, works)) FeatLawRunName = name;
  HintSystemManager::Instance().CheckFeatLawHint();
}

namespace {

std::vector<std::shared_ptr<FeatTalentModel>> listOf(const FeatTalentData::Talents& talents) {
  std::vector<std::shared_ptr<FeatTalentModel>> list;
  for (const auto& [name, talent] : talents) list.push_back(talent);
  return list;
}

}  // namespace

const MemberTable<FeatTalentModel> kFeatTalentModel = {
    Members<&FeatTalentModel::FEAT_TALENT_TYPE_TALENT, &FeatTalentModel::FEAT_TALENT_TYPE_LAW,
        &FeatTalentModel::CurLevel, &FeatTalentModel::TalentName, &FeatTalentModel::TalentType,
        &FeatTalentModel::data_list, &FeatTalentModel::GetMaxLevel, &FeatTalentModel::IsMaxLevel,
        &FeatTalentModel::GetNextTalent, &FeatTalentModel::GetFeatLevel, &FeatTalentModel::GetPosLevel,
        &FeatTalentModel::GetPosIndex, &FeatTalentModel::GetUsedPoint, &FeatTalentModel::GetUsedTalentPoint,
        &FeatTalentModel::IsLock, &FeatTalentModel::IsUnFeatLevel, &FeatTalentModel::GetNeedTalentName,
        &FeatTalentModel::GetNeedTalentLevel, &FeatTalentModel::SetInfo, &FeatTalentModel::curRow>{},
    {"GetCurTalent", &FeatTalentModel::curRow},
};

const MemberTable<FeatTalentLevelModel> kFeatTalentLevelModel =
    Members<&FeatTalentLevelModel::CurLevel, &FeatTalentLevelModel::FeatLevelTalentList>{};

const MemberTable<FeatTalentData> kFeatTalentData = {
    Members<&FeatTalentData::Instance, &FeatTalentData::OnUpdate, &FeatTalentData::MaxTalentColumn,
        &FeatTalentData::FeatLevelTalentList, &FeatTalentData::UsePalentPoint, &FeatTalentData::FeatLawtDic,
        &FeatTalentData::FeatLawRunName, &FeatTalentData::Find, &FeatTalentData::SetTalentLevelInfo,
        &FeatTalentData::GetUsedTalentPoint, &FeatTalentData::GetTalentPoint, &FeatTalentData::ResetTalent,
        &FeatTalentData::CheckHasCanAddTalent, &FeatTalentData::CheckFeatTalentLock,
        &FeatTalentData::CheckFeatEventLock, &FeatTalentData::CheckFeatLawLock>{},
    {"All", +[](const NotNull<FeatTalentData>& feats) { return listOf(feats->All()); }},
    {"Laws", +[](const NotNull<FeatTalentData>& feats) { return listOf(feats->FeatLawtDic); }},
};

}  // namespace Ostra
