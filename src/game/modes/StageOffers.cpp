#include "modes/StageOffers.h"

#include "account/GameHelper.h"
#include "heroes/LineupHelper.h"
#include "modes/StageProgress.h"
#include "state/GameRules.h"
#include "tables/ExcelData.h"
#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/PlunderStageTableItem.h"
#include "tables/QuestStageTableItem.h"
#include "tables/StageEventTableItem.h"
#include "tables/StageTableItem.h"
#include "town/PlayerScene.h"
#include "ui/Screens.h"
#include "values/Type.h"

namespace Ostra {

namespace {

constexpr int32_t kMostStars = 3;
constexpr const char* kPoints = "Pnt_AP";  // who lacks them is offered some

// What the rows of different tables say of an opponent.
struct Opponent {
  std::string name, info;
  std::shared_ptr<Sprite> icon;
  int32_t level = 0;
  std::string_view price;
};

std::shared_ptr<Sprite> stageIcon(std::string_view name) { return iconOf(IconType::Stage, std::string(name)); }
std::string strength(int32_t value) { return textOf("UI_WorldMap_Strength", {value}); }

Opponent opponentOf(const StageTableItem& row) {
  return {textOf(row.NameTextID), strength(row.BattleValue), stageIcon(row.Icon), row.Level, row.CostReq};
}
Opponent opponentOf(const StageEventTableItem& row) {
  return {textOf(row.NameTextID), strength(row.BattleValue), stageIcon("icon_stage_4"), row.Level, row.CostReq};
}
Opponent opponentOf(const QuestStageTableItem& row) {
  return {textOf(row.NameTextID), textOf(row.InfoTextID), stageIcon("icon_stage_3"), 0, row.CostReq};
}
Opponent opponentOf(const PlunderStageTableItem& row) {
  return {textOf(row.NameTextID), strength(row.BattleValue), stageIcon("icon_stage_4"), row.Level, row.CostReq};
}
Opponent opponentOf(const PVE_Challenge_MissionTableItem& row) {
  const std::string floor(row.ListID.view().substr(row.ListID.view().rfind('_') + 1));
  return {textOf("UI_WorldMap_Floor", {floor}), strength(row.BattleValue), stageIcon("icon_stage_1"), 0, {}};
}

std::string starsOf(int32_t won) {
  std::string stars;
  for (int32_t i = 0; i < kMostStars; ++i) stars += i < won ? "★" : "☆";
  return stars;
}

template <class Row>
Offer offerOf(const Row& row) {
  const std::string id(row.ListID);
  Opponent opponent = opponentOf(row);
  const StageProgress& progress = StageProgress::Instance();
  const rules::Lacks lacks = rules::lacks(row, GameUtility::standing());
  Offer offer{.tid = id,
      .name = std::move(opponent.name),
      .info = std::move(opponent.info),
      .icon = std::move(opponent.icon),
      .level = opponent.level,
      .time = starsOf(progress.starsOf(id)),
      .costs = CostLine::ofReq(opponent.price),
      .held = progress.starsOf(id),
      .most = kMostStars};
  offer.needs(!lacks.hall, "UI_CityOffer_Hall", {rules::conditionsOf(row).hall});
  offer.needs(!lacks.stage, "UI_WorldMap_Before");
  if constexpr (requires { row.CityLevel; }) offer.needs(!lacks.level, "UI_CityOffer_Level", {row.CityLevel});
  if constexpr (requires { row.DailyTimes; })
    offer.needs(row.DailyTimes == 0 || progress.timesToday(id) < row.DailyTimes, "UI_Arena_NoTries");
  for (const CostLine& cost : offer.costs) offer.needs(cost.isEnough || cost.listID == kPoints, "UI_CityOffer_Cost");
  return offer;
}

template <class Table>
std::vector<Offer> offersOf(const Table& table) {
  std::vector<Offer> offers;
  for (const auto& row : table) offers.push_back(offerOf(row));
  return offers;
}

}  // namespace

std::vector<Offer> StageOffers::of(BattleModeType mode) {
  switch (mode) {
    case BattleModeType::WorldMapStagePve: return offersOf(ExcelData::GetStageDic());
    case BattleModeType::MissionEventStagePve: return offersOf(ExcelData::GetStageEventDic());
    case BattleModeType::PlunderMonster: return offersOf(ExcelData::GetPlunderStageDic());
    case BattleModeType::ZivozideThreeArmyPve: {
      std::vector<Offer> floors = offersOf(ExcelData::GetPVE_Challenge_MissionDic());
      for (Offer& floor : floors) floor.needs(!hasPassed(floor.tid), "UI_WorldMap_Passed");  // until next week
      return floors;
    }
    default: return {};
  }
}

void StageOffers::fight(BattleModeType mode, const std::string& stage) {
  for (const Offer& offer : of(mode)) {
    if (offer.tid != stage || !offer.missing.empty()) continue;
    const auto points = std::ranges::find(offer.costs, kPoints, &CostLine::listID);
    if (points == offer.costs.end() || GameHelper::CheckAP(points->num)) PlayerScene::ChangeToBattleScene(mode, stage);
  }
}

bool StageOffers::hasPassed(const std::string& stage) { return StageProgress::Instance().hasPassed(stage); }
int32_t StageOffers::ownStrength() { return LineupHelper::GetLineupBattleValue(BattleLineupType::Attack); }

const Described<StageOffers> kStageOffers =
    Members<&StageOffers::of, &StageOffers::fight, &StageOffers::hasPassed, &StageOffers::ownStrength>{};

}  // namespace Ostra
