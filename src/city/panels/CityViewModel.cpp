#include "panels/CityViewModel.h"

#include <algorithm>

#include "account/PlayerInfo.h"
#include "buildings/MapRawData.h"
#include "core/Session.h"
#include "rules/Buildings.h"
#include "rules/JobConditions.h"
#include "state/GameRules.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/TableHelper.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/townhall_levelsTableItem.h"
#include "town/BuildingBuilder.h"
#include "town/BuildingObjects.h"
#include "town/BuildingWorkManager.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

void addRequirements(Offer& offer, const buildingsTableItem& row) {
  const rules::MissingRequirements lacks = rules::missingRequirements(row, GameUtility::playerProgress());
  const Feat_levelTableItem* const feat =
      lacks.feats ? ExcelData::GetFeat_levelTableItem(std::to_string(row.FeatLevel)) : nullptr;
  offer.needs(!lacks.hall, "UI_CityOffer_Hall", {row.TownHallLevel});
  offer.needs(!lacks.level, "UI_CityOffer_Level", {row.CityLevel});
  offer.needs(!lacks.feats, "UI_Feat_NeedRank", {feat ? textOf(feat->NameTextID) : ""});
  const PVE_LEVELTableItem* const stage = lacks.stage ? ExcelData::GetPVE_LEVELTableItem(row.UnlockLevelID) : nullptr;
  offer.needs(!lacks.stage, "UI_CityOffer_Stage", {stage ? textOf(stage->NameTextID) : ""});
  offer.needsCosts();
}

// If the player has the maximum number of these buildings, tells which level of the town hall allows more.
void addBuildingLimit(Offer& offer, std::string_view numType) {
  const auto halls = ExcelData::Gettownhall_levelsDic();
  const auto next = std::ranges::find_if(
      halls, [&](const townhall_levelsTableItem& hall) { return rules::mostBuildings(&hall, numType) > offer.held; });
  if (offer.held >= offer.most && next != halls.end())
    offer.needs(false, "UI_CityOffer_More", {std::string((*next).ListID)});
  offer.needs(offer.held < offer.most, "UI_CityOffer_Most");
}

Offer offerOf(const buildingsTableItem& row) {
  Offer offer{.tid = std::string(row.TID),
      .name = textOf(row.NameTextID),
      .info = textOf(row.InfoTextID),
      .icon = iconOf(IconType::BuildingIcon, std::string(row.HudIcon)),
      .level = row.Level,
      .time = row.BuildingTimeSec > 0 ? DisplayItems::duration(row.BuildingTimeSec) : "",
      .costs = CostLine::ofReq(row.BuildCostReq)};
  addRequirements(offer, row);
  return offer;
}

}  // namespace

Offer CityViewModel::upgrade(const NotNull<BuildingData>& record) {
  const auto levels = TableHelper::GetBuildListByCodeName(record->CodeName);
  const auto next = std::ranges::find(levels, record->level + 1, &buildingsTableItem::Level);
  if (next == levels.end()) return {};
  Offer offer = offerOf(**next);
  const auto jobs = record->tid == BuildTID::Work ? std::ssize(PlayerInfo::Instance().PlayersWorks) : 0;
  offer.needs(rules::canUpgrade({record->level, record->is_Creating != 0, static_cast<int32_t>(jobs)}),
      jobs > 0 ? "UI_CityOffer_Jobs" : "UI_CityOffer_AtWork");
  return offer;
}

std::vector<Offer> CityViewModel::buildings(const std::string& category) {
  const townhall_levelsTableItem* const hall = GameUtility::townHallRow();
  std::vector<Offer> offers;
  for (const buildingsTableItem& row : ExcelData::GetbuildingsDic()) {
    if (!rules::isInShop(row) || row.ShopCategory != category) continue;
    Offer offer = offerOf(row);
    offer.held = city().GetBuildingNumByNumType(row.NumType);
    offer.most = rules::mostBuildings(hall, row.NumType);
    addBuildingLimit(offer, row.NumType);
    offers.push_back(std::move(offer));
  }
  // Available buildings come first.
  std::ranges::stable_partition(offers, [](const Offer& offer) { return offer.missing.empty(); });
  return offers;
}

std::vector<Offer> CityViewModel::decorations() {
  std::vector<Offer> offers;
  for (const decoratesTableItem& row : ExcelData::GetdecoratesDic()) {
    Offer offer{.tid = std::string(row.TID),
        .name = textOf(row.NameTextID),
        .info = textOf("UI_Shop_Decoration", {row.Width, row.Height}),
        .icon = iconOf(IconType::BuildingIcon, std::string(row.HudIcon)),
        .level = 1,
        .costs = CostLine::ofReq(row.BuildCostReq),
        .held = city().GetDecorateNumByNumType(std::string(row.ListID)),
        .most = row.MaxCount};
    offer.needs(
        !rules::missingRequirements(row, GameUtility::playerProgress()), "UI_CityOffer_Hall", {row.TownHallLevel});
    offer.needs(offer.held < offer.most, "UI_CityOffer_Most");
    offer.needsCosts();
    offers.push_back(std::move(offer));
  }
  return offers;
}

DisplayItem CityViewModel::details(const NotNull<BuildingData>& record) {
  const buildingsTableItem* const row = record->staticBuild;
  if (!row) return {};
  return {.tid = std::string(row->TID),
      .name = textOf(row->NameTextID),
      .info = textOf(row->InfoTextID),
      .icon = iconOf(IconType::BuildingIcon, std::string(row->HudIcon))};
}

void CityViewModel::stopWork(const NotNull<BuildingData>& record) {
  const Ref<BuildingInfo> info = BuildingObjects::Get(record->Guid);
  if (BuildingBuilder::Instance() && info) BuildingWorkManager::OnClickStopBuildButton(info);
}

std::vector<Offer> CityViewModel::reforms(const NotNull<BuildingData>& record) {
  std::vector<Offer> offers;
  // Reads the choices from the table row of the highest level, because the rows of low levels have none.
  const auto levels = TableHelper::GetBuildListByCodeName(record->CodeName);
  if (levels.empty()) return offers;
  for (int32_t i = 0; i < levels.back()->ChangeToCount(); ++i) {
    const std::string target(levels.back()->GetChangeToByIndex(i));
    // The new building keeps the level of the old one.
    const buildingsTableItem* const row =
        target.empty() ? nullptr : ExcelData::GetbuildingsTableItem(target + std::to_string(levels.back()->Level));
    if (!row) continue;
    Offer offer{.tid = std::to_string(i + 1),
        .name = textOf(row->NameTextID),
        .info = textOf(row->InfoTextID),
        .icon = iconOf(IconType::BuildingIcon, std::string(row->HudIcon)),
        .level = row->Level,
        .time = textOf("UI_Hero_Level", {row->Level}),
        .costs = CostLine::ofReq(levels.back()->GetChangeCostReqByIndex(i))};
    offer.needs(!record->nextBdData, "UI_Reform_NotGrownUp");
    addRequirements(offer, *row);
    offers.push_back(std::move(offer));
  }
  return offers;
}

void CityViewModel::reform(const NotNull<BuildingData>& record, int32_t choice) {
  if (BuildingBuilder::Instance()) BuildingWorkManager::StartReform(record, choice);
}

Work CityViewModel::repair(const NotNull<BuildingData>& gate) {
  const DisplayItem look = details(gate);
  const auto time = gate->GetLeftRepairTime(session().serverNow());
  const int32_t left = std::max(0, static_cast<int32_t>(std::chrono::ceil<std::chrono::seconds>(time).count()));
  Work repair{.tid = look.tid, .name = look.name, .icon = look.icon};
  repair.setTime(left, left);
  repair.priceToEnd();
  // A repaired gate can be upgraded. If that isn't possible anyway, gems for the repair would be wasted.
  const Offer next = upgrade(gate);
  if (next.tid.empty())
    repair.missing = textOf("UI_BuildingUpgrade_03");
  else if (!next.missing.empty() && !next.lacksOnlyCosts)
    repair.missing = next.missing;
  return repair;
}

void CityViewModel::finishRepair(const NotNull<BuildingData>& gate) {
  constexpr int32_t kForGems = 1, kToItsEnd = -1;
  const Work work = repair(gate);
  if (work.left > 0 && work.missing.empty())
    BuildingWorkManager::AddRepairTime(gate, kForGems, kToItsEnd, {"Gem", "Gem", work.costs.front().num});
}

void CityViewModel::startUpgrade(const NotNull<BuildingData>& record) {
  if (BuildingBuilder::Instance()) BuildingWorkManager::StartUpgrade(record);
}

void CityViewModel::place(const std::string& tid, bool isDecoration) {
  const Ref<BuildingBuilder> builder = BuildingBuilder::Instance();
  if (!builder) return;
  const int64_t id = PlayerInfo::Instance().MaxInstanceId() + 1;
  const Ref<BuildingInfo> made =
      isDecoration ? BuildingBuilder::CreateDecorate(tid, id) : BuildingBuilder::CreateBuilding(tid, id);
  if (!made) return;
  builder->MoveToFreePlace(made);
  builder->SelectBuilding(made);
}

const MemberTable<CityViewModel> kCityViewModel =
    Members<&CityViewModel::upgrade, &CityViewModel::buildings, &CityViewModel::decorations,
        &CityViewModel::startUpgrade, &CityViewModel::reforms, &CityViewModel::reform, &CityViewModel::repair,
        &CityViewModel::finishRepair, &CityViewModel::details, &CityViewModel::stopWork, &CityViewModel::place>{};

}  // namespace Ostra
