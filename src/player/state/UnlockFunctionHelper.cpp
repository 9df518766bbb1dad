#include "state/UnlockFunctionHelper.h"

#include "core/Hooks.h"
#include "state/CityHooks.h"
#include "state/GameRules.h"
#include "state/PlayerData.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/Function_unlockTableItem.h"
#include "tables/LanguageManager.h"
#include "tables/Texts.h"
#include "tables/buildingsTableItem.h"

namespace Ostra {

namespace {

const Function_unlockTableItem* rowOf(std::string_view listID) {
  return ExcelData::HasFunction_unlockListID(listID) ? ExcelData::GetFunction_unlockTableItem(listID) : nullptr;
}

bool isMet(const rules::RequiredPlayerProgress& conditions) {
  return !rules::missingRequirements(conditions, GameUtility::playerProgress());
}

}  // namespace

bool UnlockFunctionHelper::IsUnlock(std::string_view listID) {
  const auto row = rowOf(listID);
  return !row || isMet(rules::conditionsOf(*row));
}

bool UnlockFunctionHelper::IsUnlock(std::string_view listID, bool showHint) {
  const bool isOpen = IsUnlock(listID);
  if (!isOpen && showHint) hooks().driftAlert(LockText(listID));
  return isOpen;
}

std::string UnlockFunctionHelper::LockText(std::string_view listID) {
  return IsUnlock(listID) ? "" : textOf(rowOf(listID)->InfoTextID);
}

bool UnlockFunctionHelper::IsUnlock(
    std::string_view listID, int32_t buildingLevel, int32_t playerLevel, int32_t featLevel) {
  const auto row = rowOf(listID);
  rules::PlayerProgress progress = GameUtility::playerProgress();
  progress.level = playerLevel;
  progress.feats = featLevel;
  progress.buildingLevel = [buildingLevel](std::string_view) { return buildingLevel; };
  return !row || !rules::missingRequirements(*row, progress);
}

std::string UnlockFunctionHelper::LockTextIdOfRank(std::string_view listID) {
  const auto row = rowOf(listID);
  return !row || IsUnlock_FeatLevel(row->Feat_level) ? "" : row->InfoTextID.str();
}

std::vector<std::string> UnlockFunctionHelper::GetUnlockNeedTexts(std::string_view listID) {
  std::vector<std::string> texts;
  const auto row = rowOf(listID);
  if (!row) return texts;
  const rules::MissingRequirements lacks = rules::missingRequirements(*row, GameUtility::playerProgress());
  const auto need = [&](bool isMissing, std::string text) {
    if (isMissing && !text.empty()) texts.push_back(std::move(text));
  };
  need(lacks.building, Unlock_BuildText(*row));
  need(lacks.level, Unlock_CityLevelText(row->City_level));
  need(lacks.feats, Unlock_FeatLevelText(row->Feat_level));
  need(lacks.clan, Unlock_IsJoinClanText(row->IsJoinClan));
  return texts;
}

bool UnlockFunctionHelper::IsUnlock_Build(const Function_unlockTableItem& row) {
  return !rules::missingRequirements(row, GameUtility::playerProgress()).building;
}
bool UnlockFunctionHelper::IsUnlock_Build(const Function_unlockTableItem& row, int32_t buildingLevel) {
  const auto given = [buildingLevel](std::string_view) { return buildingLevel; };
  return !rules::missingRequirements(row, {.buildingLevel = given}).building;
}
bool UnlockFunctionHelper::IsUnlock_CityLevel(int32_t level) { return isMet({.level = level}); }
bool UnlockFunctionHelper::IsUnlock_FeatLevel(int32_t level) { return isMet({.feats = level}); }
bool UnlockFunctionHelper::IsUnlock_VIPLevel(int32_t level) { return reached(level, player().Vip_Level()); }
bool UnlockFunctionHelper::IsUnLock_Milestone(int32_t level) { return isMet({.milestone = level}); }
bool UnlockFunctionHelper::IsUnlock_IsJoinClan(bool isNeeded) { return isMet({.needsClan = isNeeded}); }
bool UnlockFunctionHelper::Unlock_TownHall_level(std::string_view listID) {
  const auto row = rowOf(listID);
  return !row || cityHooks().buildingLevel("TID_BUILDING_TOWNHALL") >= row->TownHall_level;
}

std::string UnlockFunctionHelper::Unlock_BuildText(const Function_unlockTableItem& row) {
  if (rules::conditionsOf(row).building.empty()) return "";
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

const MemberTable<UnlockFunctionHelper> kUnlockFunctionHelper =
    Members<taking<std::string_view>(&UnlockFunctionHelper::IsUnlock),
        taking<std::string_view, bool>(&UnlockFunctionHelper::IsUnlock),
        taking<std::string_view, int32_t, int32_t, int32_t>(&UnlockFunctionHelper::IsUnlock),
        &UnlockFunctionHelper::GetUnlockNeedTexts, &UnlockFunctionHelper::LockText,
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
