#include "state/UnlockFunctionHelper.h"

#include "core/Hooks.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptClanData.h"
#include "hotscript/proxies/IHotScriptMilestoneData.h"
#include "state/CityHooks.h"
#include "state/PlayerData.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/Function_unlockTableItem.h"
#include "tables/LanguageManager.h"
#include "tables/Texts.h"
#include "tables/buildingsTableItem.h"

namespace Ostra {

namespace {

constexpr const char* kNone = "-1";

const Function_unlockTableItem* rowOf(std::string_view listID) {
  return ExcelData::HasFunction_unlockListID(listID) ? ExcelData::GetFunction_unlockTableItem(listID) : nullptr;
}

}  // namespace

bool UnlockFunctionHelper::IsUnlock(std::string_view listID) {
  const auto row = rowOf(listID);
  return !row || (IsUnlock_Build(*row) && IsUnlock_CityLevel(row->City_level) && IsUnlock_FeatLevel(row->Feat_level) &&
                     IsUnLock_Milestone(row->Milestone) && IsUnlock_IsJoinClan(row->IsJoinClan));
}

bool UnlockFunctionHelper::IsUnlock(std::string_view listID, bool showHint) {
  const bool isOpen = IsUnlock(listID);
  if (!isOpen && showHint) hooks().driftAlert(textOf(rowOf(listID)->InfoTextID));
  return isOpen;
}

bool UnlockFunctionHelper::IsUnlock(
    std::string_view listID, int32_t buildingLevel, int32_t playerLevel, int32_t featLevel) {
  const auto row = rowOf(listID);
  return !row || (IsUnlock_Build(*row, buildingLevel) && reached(row->City_level, playerLevel) &&
                     reached(row->Feat_level, featLevel) && IsUnLock_Milestone(row->Milestone) &&
                     IsUnlock_IsJoinClan(row->IsJoinClan));
}

std::vector<std::string> UnlockFunctionHelper::GetUnlockNeedTexts(std::string_view listID) {
  std::vector<std::string> texts;
  const auto row = rowOf(listID);
  if (!row) return texts;
  const auto need = [&](bool isMet, std::string text) {
    if (!isMet && !text.empty()) texts.push_back(std::move(text));
  };
  need(IsUnlock_Build(*row), Unlock_BuildText(*row));
  need(IsUnlock_CityLevel(row->City_level), Unlock_CityLevelText(row->City_level));
  need(IsUnlock_FeatLevel(row->Feat_level), Unlock_FeatLevelText(row->Feat_level));
  need(IsUnlock_IsJoinClan(row->IsJoinClan), Unlock_IsJoinClanText(row->IsJoinClan));
  return texts;
}

bool UnlockFunctionHelper::IsUnlock_Build(const Function_unlockTableItem& row) {
  if (row.Building == kNone) return true;
  const int32_t level = cityHooks().levelByCodeName(row.Building);
  return level >= 0 && level >= row.Building_level;
}
bool UnlockFunctionHelper::IsUnlock_Build(const Function_unlockTableItem& row, int32_t buildingLevel) {
  return row.Building == kNone || buildingLevel >= row.Building_level;
}
bool UnlockFunctionHelper::IsUnlock_CityLevel(int32_t level) { return reached(level, player().level()); }
bool UnlockFunctionHelper::IsUnlock_FeatLevel(int32_t level) { return reached(level, player().FeatLevel()); }
bool UnlockFunctionHelper::IsUnlock_VIPLevel(int32_t level) { return reached(level, player().Vip_Level()); }
bool UnlockFunctionHelper::IsUnLock_Milestone(int32_t level) {
  if (level == -1) return true;
  const auto& milestones = HotScriptClassMapping::MilestoneData;
  const std::string reachedLevel = milestones ? milestones->MilestoneLevel() : "";
  return reached(level, reachedLevel.empty() ? 0 : jsonInteger<int32_t>(Json(reachedLevel)));
}
bool UnlockFunctionHelper::IsUnlock_IsJoinClan(bool isNeeded) {
  const auto& clan = HotScriptClassMapping::ClanData;
  return !isNeeded || (clan && clan->IsHaveClan());
}
bool UnlockFunctionHelper::Unlock_TownHall_level(std::string_view listID) {
  const auto row = rowOf(listID);
  return !row || cityHooks().buildingLevel("TID_BUILDING_TOWNHALL") >= row->TownHall_level;
}

std::string UnlockFunctionHelper::Unlock_BuildText(const Function_unlockTableItem& row) {
  if (row.Building == kNone) return "";
  const std::string listID = row.Building == "Shenqi" ? row.Building.str() : row.Building + "1";
  const auto building = ExcelData::GetbuildingsTableItem(listID);
  return textOf("FunctionUnLock_Build", {building ? textOf(building->NameTextID) : listID, row.Building_level});
}
std::string UnlockFunctionHelper::Unlock_CityLevelText(int32_t level) {
  return level == -1 ? "" : textOf("FunctionUnLock_CityLevel", {level});
}
std::string UnlockFunctionHelper::Unlock_FeatLevelText(int32_t level) {
  const auto feat = level == -1 ? nullptr : ExcelData::GetFeat_levelTableItem(std::to_string(level));
  return feat ? textOf("FunctionUnLock_Feat", {textOf(feat->NameTextID)}) : "";
}
std::string UnlockFunctionHelper::Unlock_IsJoinClanText(bool isNeeded) {
  return IsUnlock_IsJoinClan(isNeeded) ? "" : textOf("FunctionUnLock_isJoinClan");
}
std::string UnlockFunctionHelper::Unlock_VIPLevelText(int32_t level) {
  return level == -1 ? "" : textOf("FunctionUnLock_VIP", {level});
}

const Described<UnlockFunctionHelper> kUnlockFunctionHelper =
    Members<taking<std::string_view>(&UnlockFunctionHelper::IsUnlock),
        taking<std::string_view, bool>(&UnlockFunctionHelper::IsUnlock),
        taking<std::string_view, int32_t, int32_t, int32_t>(&UnlockFunctionHelper::IsUnlock),
        &UnlockFunctionHelper::GetUnlockNeedTexts,
        taking<const Function_unlockTableItem&>(&UnlockFunctionHelper::IsUnlock_Build),
        taking<const Function_unlockTableItem&, int32_t>(&UnlockFunctionHelper::IsUnlock_Build),
        taking<int32_t>(&UnlockFunctionHelper::IsUnlock_CityLevel),
        taking<int32_t, int32_t>(&UnlockFunctionHelper::IsUnlock_CityLevel),
        taking<int32_t>(&UnlockFunctionHelper::IsUnlock_FeatLevel),
        taking<int32_t, int32_t>(&UnlockFunctionHelper::IsUnlock_FeatLevel),
        taking<int32_t>(&UnlockFunctionHelper::IsUnLock_Milestone),
        taking<int32_t, int32_t>(&UnlockFunctionHelper::IsUnLock_Milestone), &UnlockFunctionHelper::IsUnlock_IsJoinClan,
        &UnlockFunctionHelper::IsUnlock_VIPLevel, &UnlockFunctionHelper::Unlock_TownHall_level,
        &UnlockFunctionHelper::Unlock_BuildText, &UnlockFunctionHelper::Unlock_CityLevelText,
        &UnlockFunctionHelper::Unlock_FeatLevelText, &UnlockFunctionHelper::Unlock_IsJoinClanText,
        &UnlockFunctionHelper::Unlock_VIPLevelText>{};

}  // namespace Ostra
