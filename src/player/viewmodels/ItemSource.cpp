#include "viewmodels/ItemSource.h"

#include <algorithm>
#include <utility>

#include "rules/Requirements.h"
#include "rules/UpgradeTerms.h"
#include "state/GameRules.h"
#include "tables/ExcelData.h"
#include "tables/Function_unlockTableItem.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "tables/workTableItem.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

// The rows of the table Function_unlock for places, by the text ids of their names.
constexpr std::pair<std::string_view, std::string_view> kFunctions[] = {
    {"shenmishangdian", "Build_shenmishangdian"},
    {"rongyushangdian", "Build_rongyushangdian"},
    {"UI_Arena_Title", "Map_Arena"},
    {"UI_Expedition_Title", "Map_Expedition"},
    {"UI_WorldMap_Tower", "Map_Tower"},
    {"UI_Task_Title", "Button_xuanshang"},
};

// Returns the level of the workshop that makes the item; 1 if no row of the table work has it.
int32_t workshopLevelFor(const ReqBaseData& thing) {
  for (const workTableItem& product : ExcelData::GetworkDic())
    for (const rules::Price& made : rules::pricesOf(loadedTables(), product.OutPutReq))
      if (made.type == thing.ResType) return product.UnlockWorkLevel;
  return 1;
}

rules::RequiredPlayerProgress conditionsAt(std::string_view place, const ReqBaseData& thing) {
  if (place == "name_Work") return {.building = "Work", .buildingLevel = workshopLevelFor(thing)};
  if (place == "shangdian") return {.building = "Market", .buildingLevel = 1};
  const auto function = std::ranges::find(kFunctions, place, [](const auto& each) { return each.first; });
  if (function == std::end(kFunctions)) return {};
  const Function_unlockTableItem* const row = ExcelData::GetFunction_unlockTableItem(function->second);
  return row ? rules::conditionsOf(*row) : rules::RequiredPlayerProgress();
}

std::string conditionFor(const rules::RequiredPlayerProgress& asked) {
  const rules::PlayerProgress progress = GameUtility::playerProgress();
  const rules::MissingRequirements lacks = rules::missingRequirements(asked, progress);
  if (lacks.level) return textOf("UI_Source_Player", {asked.level});
  const auto levels = lacks.building ? TableHelper::GetBuildListByCodeName(std::string(asked.building))
                                     : std::vector<const buildingsTableItem*>();
  if (levels.empty()) return "";
  const buildingsTableItem& first = *levels.front();
  if (progress.hall < first.TownHallLevel)
    return textOf("UI_Source_Building", {textOf("name_TownHall"), first.TownHallLevel});
  return asked.buildingLevel > 1 ? textOf("UI_Source_Building", {textOf(first.NameTextID), asked.buildingLevel})
                                 : textOf("UI_Source_Build", {textOf(first.NameTextID)});
}

}  // namespace

ItemSource ItemSource::of(const ReqBaseData& thing) {
  if (thing.GetWay.empty()) return {};
  return {textOf(thing.GetWay), conditionFor(conditionsAt(thing.GetWay, thing))};
}

}  // namespace Ostra
