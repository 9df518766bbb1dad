#include "modes/StageViewModel.h"

#include <ranges>

#include "account/CommonMessageHandle.h"
#include "account/GameHelper.h"
#include "core/Session.h"
#include "heroes/BuildingAddress.h"
#include "heroes/HeroHelper.h"
#include "heroes/LineupHelper.h"
#include "hotscript/HotScriptClassMapping.h"
#include "hotscript/proxies/IHotScriptPlayerGuideManager.h"
#include "modes/BattleRequests.h"
#include "modes/StageProgress.h"
#include "net/messages/Battles.h"
#include "reflection/Type.h"
#include "rules/Daily.h"
#include "rules/Stages.h"
#include "state/EventData.h"
#include "state/Gains.h"
#include "state/GameRules.h"
#include "tables/ExamineTableItem.h"
#include "tables/ExcelData.h"
#include "tables/Globals.h"
#include "tables/PVE_Challenge_MissionTableItem.h"
#include "tables/PVE_LEVELTableItem.h"
#include "tables/PlunderStageTableItem.h"
#include "tables/QuestStageTableItem.h"
#include "tables/StageEventTableItem.h"
#include "tables/StageTableItem.h"
#include "tables/reqTableItem.h"
#include "town/PlayerScene.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

constexpr int32_t kMostStars = 3;
// Action points; if the player has too few, the game offers items that restore them.
constexpr const char* kPoints = "Pnt_AP";

// What the world map shows about a stage. Each table of stages has its own columns for it.
struct StageSummary {
  std::string name, info;
  std::shared_ptr<Sprite> icon;
  int32_t level = 0;
  std::vector<CostLine> price;
};

std::shared_ptr<Sprite> stageIcon(std::string_view name) { return iconOf(IconType::Stage, std::string(name)); }

// Returns a text such as "奖励：钻石×10，金币×200". Amounts of the same item are added up.
std::string gainsOf(const std::vector<rules::Price>& gains, std::string_view textId = "UI_WorldMap_Gains") {
  OrderedMap<std::string, int32_t> named;
  for (const rules::Price& gain : gains)
    if (gain.num > 0) named[DisplayItems::of(gain.catalog, gain.type).name] += gain.num;
  std::string all;
  for (const auto& [name, num] : named) all += fmt::format("{}{}×{}", all.empty() ? "" : "，", name, num);
  return all.empty() ? "" : textOf(textId, {all});
}
std::vector<rules::Price> rewardsIn(const std::vector<std::string>& reqs) {
  std::vector<rules::Price> all;
  for (const std::string& req : reqs)
    if (!req.empty() && ExcelData::GetreqTableItem(req))
      std::ranges::copy(rules::pricesOf(loadedTables(), req), std::back_inserter(all));
  return all;
}
std::string gainsOf(const std::vector<std::string>& reqs) { return gainsOf(rewardsIn(reqs)); }

// Returns the combat power of the player's first heroes. If not all heroes of the lineup may fight, the first ones are
// deployed.
int32_t strengthOfFirst(int32_t heroes) {
  int32_t sum = 0;
  for (const auto& hero : LineupHelper::GetHeroDataList(BattleLineupType::Attack) | std::views::take(heroes))
    sum += HeroHelper::GetHeroBattleValue(*hero, BattleLineupType::Attack);
  return sum;
}

// Returns a text with the stage's recommended combat power and the gains. The number is green if the player's heroes
// that may fight reach it, else red.
template <class Row>
std::string strength(const Row& row, const std::string& gains) {
  const char* const colour = strengthOfFirst(rules::mostHeroes(row)) >= row.BattleValue ? "#87FF7E" : "#FF6161";
  return textOf("UI_WorldMap_Strength", {fmt::format("<color={}>{}</color>", colour, row.BattleValue)}) + "　" + gains;
}

StageSummary summaryOf(const StageTableItem& row) {
  // A victory with one star gives a third of this reward.
  const std::string gains = gainsOf(rewardsIn({"req_win_" + row.ListID.str()}), "UI_WorldMap_GainsOfThreeStars");
  return {textOf(row.NameTextID), strength(row, gains), stageIcon(row.Icon), row.Level, CostLine::ofReq(row.CostReq)};
}

// Returns the rewards for the stars that the player hasn't won at this stage yet. `rewards` has one row of the table
// req for each star.
std::vector<rules::Price> rewardsLeft(std::string_view stage, const std::vector<std::string>& rewards) {
  const auto won = static_cast<size_t>(std::max(0, StageProgress::Instance().starsOf(stage)));
  return rewardsIn({rewards.begin() + static_cast<ptrdiff_t>(std::min(won, rewards.size())), rewards.end()});
}

StageSummary summaryOf(const StageEventTableItem& row) {
  constexpr float kAlways = 1;
  std::vector<rules::Price> gains =
      rewardsLeft(row.ListID, {row.StageStartReward1.str(), row.StageStartReward2.str(), row.StageStartReward3.str()});
  for (int32_t i = 0; i < row.StageDropCount; ++i)
    if (row.GetStageDropRateByIndex(i) >= kAlways)
      gains.push_back({row.GetStageDropTypeByIndex(i), row.GetStageDropNameByIndex(i), row.GetStageDropNumByIndex(i)});
  return {textOf(row.NameTextID), strength(row, gainsOf(gains)), stageIcon("icon_stage_4"), row.Level,
      CostLine::ofReq(row.CostReq)};
}
StageSummary summaryOf(const QuestStageTableItem& row) {
  return {textOf(row.NameTextID), textOf(row.InfoTextID) + gainsOf({row.Reward.str()}), stageIcon("icon_stage_3"), 0,
      CostLine::ofReq(row.CostReq)};
}
StageSummary summaryOf(const PlunderStageTableItem& row) {
  const std::string gains = gainsOf(
      {{"Res", "Gold", row.MineGoldNum + row.VaultGoldNum}, {"Res", "Elixir", row.MineElixirNum + row.VaultElixirNum}},
      "UI_WorldMap_MostLoot");
  return {
      textOf(row.NameTextID), strength(row, gains), stageIcon("icon_stage_4"), row.Level, CostLine::ofReq(row.CostReq)};
}
// `isFound`: true for a level that the player has found outside the city. It gives the rewards for all won stars again.
StageSummary summaryOf(const PVE_LEVELTableItem& row, bool isFound = false) {
  const std::vector<std::string> rewards = {row.star_award_1.str(), row.star_award_2.str(), row.star_award_3.str()};
  const std::string gains =
      gainsOf(isFound ? rewardsIn(rewards) : rewardsLeft(row.ListID, rewards), "UI_WorldMap_GainsOfThreeStars");
  return {textOf(row.NameTextID), strength(row, gains), stageIcon("icon_stage_2"), row.level,
      CostLine::of({{"Pnt", kPoints, row.consume}})};
}
StageSummary summaryOf(const PVE_Challenge_MissionTableItem& row) {
  const std::string floor(row.ListID.view().substr(row.ListID.view().rfind('_') + 1));
  // The first victory ever on a floor gives a larger reward.
  const std::string gains =
      StageProgress::Instance().wasFloorWon(row.ListID) ? "req_win_" + row.ListID.str() : row.StageReward.str();
  return {textOf("UI_WorldMap_Floor", {floor}), strength(row, gainsOf({gains})), stageIcon("icon_stage_1"), 0, {}};
}
std::string starsOf(int32_t won) {
  std::string stars;
  for (int32_t i = 0; i < kMostStars; ++i) stars += i < won ? "★" : "☆";
  return stars;
}

template <class Row>
Offer offerOf(const Row& row) {
  const std::string id(row.ListID);
  StageSummary summary = summaryOf(row);
  const StageProgress& progress = StageProgress::Instance();
  const rules::MissingRequirements lacks = rules::missingRequirements(row, GameUtility::playerProgress());
  // Camps and floors of the tower show no stars.
  constexpr bool keepsStars =
      !std::is_same_v<Row, PlunderStageTableItem> && !std::is_same_v<Row, PVE_Challenge_MissionTableItem>;
  Offer offer{.tid = id,
      .name = std::move(summary.name),
      .info = std::move(summary.info),
      .icon = std::move(summary.icon),
      .level = summary.level,
      .time = keepsStars ? starsOf(progress.starsOf(id)) : "",
      .costs = std::move(summary.price),
      .held = progress.starsOf(id),
      .most = kMostStars};
  offer.needs(!lacks.hall, "UI_CityOffer_Hall", {rules::conditionsOf(row).hall});
  offer.needs(!lacks.stage, "UI_WorldMap_Before");
  offer.needs(!lacks.level, "UI_CityOffer_Level", {rules::conditionsOf(row).level});
  if constexpr (requires { row.DailyTimes; })
    offer.needs(
        row.DailyTimes == 0 || rules::triesLeft(row.DailyTimes, progress.timesToday(id)) > 0, "UI_Arena_NoTries");
  for (const CostLine& cost : offer.costs) offer.needs(cost.isEnough || cost.listID == kPoints, "UI_CityOffer_Cost");
  return offer;
}

auto campaign() { return ExcelData::GetStageDic() | std::views::filter(&rules::isInCampaign); }

template <class Table>
std::vector<Offer> offersOf(Table&& table) {
  std::vector<Offer> offers;
  for (const auto& row : table) offers.push_back(offerOf(row));
  return offers;
}

// Returns the stages of the edition for reviewers of app stores. They cost nothing, and each one unlocks the next.
std::vector<Offer> reviewerStages() {
  std::vector<Offer> offers;
  for (const ExamineTableItem& row : ExcelData::GetExamineDic())
    offers
        .emplace_back(Offer{.tid = row.ListID.str(),
            .name = textOf(row.NameTextID),
            .info = textOf(row.InfoTextID) + gainsOf({row.Reward.str()}),
            .icon = stageIcon(row.Icon)})
        .needs(row.PreStage.empty() || StageViewModel::hasPassed(row.PreStage.str()), "UI_WorldMap_Before");
  return offers;
}

// Returns the stages of the current military affairs.
std::vector<Offer> eventStages() {
  std::vector<Offer> offers;
  for (const GameData::QuestMissionVO& affair : GameData::EventData::Instance().EventList) {
    const int64_t left = (affair.endTime - session().serverNowMilliseconds()) / 1000;
    for (const QuestStageTableItem& row : ExcelData::GetQuestStageDic()) {
      if (row.QuestMission != affair.codeName) continue;
      Offer& offer = offers.emplace_back(offerOf(row));
      offer.time = textOf("UI_WorldMap_Left", {DisplayItems::duration(static_cast<int32_t>(left))});
      offer.needs(!StageViewModel::hasPassed(offer.tid), "UI_WorldMap_Done");
      // A stage with a waiting reward is already won, and receiving the reward costs nothing.
      if (StageViewModel::hasPrize(offer.tid)) offer.costs.clear();
    }
  }
  return offers;
}

// Returns the levels that were found outside the city today. Each can be fought once.
std::vector<Offer> foundLevels() {
  std::vector<Offer> offers;
  for (const DailyBonusStage& find : StageProgress::Instance().finds()) {
    const PVE_LEVELTableItem* const row = ExcelData::GetPVE_LEVELTableItem(find.event);
    if (!row) continue;
    StageSummary summary = summaryOf(*row, true);
    Offer& offer = offers.emplace_back(Offer{.tid = find.uuid,
        .name = std::move(summary.name),
        .info = std::move(summary.info),
        .icon = std::move(summary.icon),
        .time = textOf("UI_WorldMap_Found"),
        .costs = CostLine::ofReq(rules::kExploringPrice)});
    offer.needs(find.times == 0, "UI_WorldMap_Explored");
    offer.needsCosts();
  }
  return offers;
}

using GameData::EventData, GameData::QuestMissionVO;

bool holds(const QuestMissionVO::Ids& ids, const std::string& id) { return ids && std::ranges::count(*ids, id) > 0; }

// Saves the index of the stage's military affair in EventList. The server gets this index when the battle begins.
void chooseAffair(const std::string& stage) {
  EventData& events = EventData::Instance();
  const QuestStageTableItem* const row = ExcelData::GetQuestStageTableItem(stage);
  const auto affair = std::ranges::find(events.EventList, row->QuestMission.view(), &QuestMissionVO::codeName);
  events.CurIndex = static_cast<int32_t>(affair - events.EventList.begin());
}

const QuestMissionVO* eventWithReward(const std::string& stage) {
  for (const QuestMissionVO& affair : EventData::Instance().EventList)
    if (holds(affair.passStage, stage) && !holds(affair.rewarded, stage)) return &affair;
  return nullptr;
}

}  // namespace

// Locks all offers until the player has unlocked this row of the table Function_unlock.
static std::vector<Offer> lockedUntil(const char* function, std::vector<Offer> offers) {
  for (Offer& offer : offers) offer.needsFunction(function);
  return offers;
}

std::vector<Offer> StageViewModel::of(BattleModeType mode) {
  switch (mode) {
    case BattleModeType::WorldMapStagePve: return offersOf(campaign());
    case BattleModeType::MissionEventStagePve:
      return lockedUntil("Map_Events", offersOf(ExcelData::GetStageEventDic()));
    case BattleModeType::EventStagePev: return lockedUntil("Map_Affairs", eventStages());
    case BattleModeType::MajiaPve: return reviewerStages();
    case BattleModeType::PVE: return offersOf(ExcelData::GetPVE_LEVELDic());
    case BattleModeType::PlunderMonster: {
      std::vector<Offer> there = foundLevels();
      std::ranges::move(offersOf(ExcelData::GetPlunderStageDic()), std::back_inserter(there));
      return lockedUntil("Button_lueduo", std::move(there));
    }
    case BattleModeType::ZivozideThreeArmyPve: {
      std::vector<Offer> floors = offersOf(ExcelData::GetPVE_Challenge_MissionDic());
      // Each floor of the tower can be won once a week.
      for (Offer& floor : floors) floor.needs(!hasPassed(floor.tid), "UI_WorldMap_Passed");
      return lockedUntil("Map_Tower", std::move(floors));
    }
    default: return {};
  }
}

Offer StageViewModel::next() {
  for (const StageTableItem& row : campaign())
    if (!hasPassed(row.ListID.str())) return offerOf(row);
  return {};
}

std::string StageViewModel::chest() {
  OrderedMap<std::string, int32_t> missions;
  for (const StageTableItem& row : campaign())
    missions[row.Mission.str()] += StageProgress::Instance().starsOf(row.ListID);
  int32_t number = 0;
  for (const auto& [mission, stars] : missions) {
    ++number;
    for (const int32_t lock : rules::kChestStars)
      if (stars < lock)
        return textOf("UI_WorldMap_Chest", {textOf("mission_name_" + std::to_string(number)), stars, lock});
  }
  return {};
}

namespace {

// Returns true if the player has finished the last lesson. Until then, the guide continues in the city.
bool isGuideFinished() {
  constexpr const char* kLastLesson = "6";
  const auto& guide = HotScriptClassMapping::PlayerGuideManager;
  return !guide || guide->IsFinishedPlayerGuide(kLastLesson);
}

}  // namespace

bool StageViewModel::fight(BattleModeType mode, const std::string& stage) {
  const std::vector<Offer> offers = of(mode);
  const auto offer = std::ranges::find(offers, stage, &Offer::tid);
  if (offer == offers.end() || !offer->missing.empty()) return false;
  const auto points = std::ranges::find(offer->costs, kPoints, &CostLine::listID);
  if (points != offer->costs.end() && !GameHelper::CheckAP(points->num)) return false;
  if (mode == BattleModeType::PlunderMonster) {
    BattleRequests::camp(stage);
    return true;
  }
  if (mode == BattleModeType::EventStagePev) chooseAffair(stage);
  const bool isOnTheMap = mode != BattleModeType::PVE && mode != BattleModeType::MajiaPve;
  if (isOnTheMap && isGuideFinished()) CommonMessageHandle::Instance().ComeBackTo = "Panel_WorldMap";
  PlayerScene::ChangeToBattleScene(mode, stage);
  return true;
}

bool StageViewModel::hasPassed(const std::string& stage) { return StageProgress::Instance().hasPassed(stage); }
bool StageViewModel::hasPrize(const std::string& stage) { return eventWithReward(stage) != nullptr; }

bool StageViewModel::hasPrizes() { return EventData::Instance().IsPassStage(); }

void StageViewModel::takePrize(const std::string& stage, Callback<> done) {
  const QuestStageTableItem* const row = ExcelData::GetQuestStageTableItem(stage);
  if (!row) return;  // GetQuestStageTableItem has logged the missing row
  GameUtility::CheckResIsFullByReq(row->Reward, [stage, done](bool yes) {
    if (const QuestMissionVO* const affair = yes ? eventWithReward(stage) : nullptr) {
      const C2S_Affair_Reward asked{affair->codeName, stage};
      // Marks the reward as received before the request, so that it is only requested once.
      EventData::Instance().AddRewarded(asked.event, stage);
      BuildingAddress::townHall().ask<std::vector<ServerDataSynchronize::ReqVO>>(asked, &showRewards);
    }
    done();
  });
}

std::vector<Offer> StageViewModel::expedition() {
  std::vector<Offer> cities;
  const int32_t passed = StageProgress::Instance().expedition();
  for (int32_t i = 0; i < Globals::number("EXPEDITION_CITIES"); ++i) {
    Offer& city = cities.emplace_back(Offer{.tid = std::to_string(i),
        .name = textOf("UI_Expedition_City", {i + 1}),
        .info = gainsOf({fmt::format("req_win_expedition_{}", i + 1)}),
        .icon = stageIcon("icon_stage_5")});
    city.needs(i >= passed, "UI_Expedition_Passed");
    city.needs(i <= passed, "UI_WorldMap_Before");
  }
  return lockedUntil("Map_Expedition", std::move(cities));
}

// All stages of a table let the same number of heroes fight.
int32_t StageViewModel::ownStrength(BattleModeType mode) {
  const auto strengthIn = [](const auto& stages) { return strengthOfFirst(rules::mostHeroes(*stages.begin())); };
  switch (mode) {
    case BattleModeType::MissionEventStagePve: return strengthIn(ExcelData::GetStageEventDic());
    case BattleModeType::PVE: return strengthIn(ExcelData::GetPVE_LEVELDic());
    case BattleModeType::PlunderMonster: return strengthIn(ExcelData::GetPlunderStageDic());
    case BattleModeType::ZivozideThreeArmyPve: return strengthIn(ExcelData::GetPVE_Challenge_MissionDic());
    default: return strengthIn(ExcelData::GetStageDic());
  }
}

const MemberTable<StageViewModel> kStageViewModel =
    Members<&StageViewModel::of, &StageViewModel::next, &StageViewModel::chest, &StageViewModel::fight,
        &StageViewModel::hasPassed, &StageViewModel::hasPrize, &StageViewModel::hasPrizes, &StageViewModel::takePrize,
        &StageViewModel::expedition, &StageViewModel::ownStrength>{};

}  // namespace Ostra
