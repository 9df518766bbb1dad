#include "raids/RaidViewModel.h"

#include <algorithm>
#include <utility>

#include "heroes/BuildingAddress.h"
#include "match/BattleData.h"
#include "match/BattleState.h"
#include "match/GameBattleHelper.h"
#include "net/messages/Battles.h"
#include "raids/CityAttackScene.h"
#include "record/BattleReportModel.h"
#include "record/LocalRecordModel.h"
#include "record/Recorder.h"
#include "rules/Purse.h"
#include "scenes/GameSceneManager.h"
#include "state/Gains.h"
#include "state/PlayerData.h"
#include "state/PlayerItemData.h"
#include "tables/ExcelData.h"
#include "tables/Globals.h"
#include "tables/ItemTableItem.h"
#include "tables/MatchTableItem.h"
#include "tables/TimeHelper.h"
#include "ui/Screens.h"

namespace Ostra {

namespace {

// Returns the lines that screens show for these gains. Negative amounts are losses.
std::vector<CostLine> gainsOf(int32_t gold, int32_t food, int32_t honour) {
  std::vector<ServerDataSynchronize::ReqVO> gains;
  if (gold != 0) gains.push_back({.catalog = "Gold", .type = "Gold", .num = gold});
  if (food != 0) gains.push_back({.catalog = "Elixir", .type = "Elixir", .num = food});
  if (honour != 0) gains.push_back({.catalog = "Honor", .type = "Honor", .num = honour});
  return DisplayItems::gains(QDNWDef::DefInstance::createDefReqs(gains));
}

// Returns whether a gain was lost because the storage was already full.
bool isLost(const CityAttackScene& battle, const char* resource, int32_t held, int32_t capacity) {
  for (const ServerDataSynchronize::ReqVO& gain : battle.gains) {
    if (gain.catalog != resource || gain.num <= 0) continue;
    const int32_t before = std::exchange(held, rules::changed(held, gain.num, capacity));
    if (held == before) return true;
  }
  return false;
}

std::string hintAtStores(const CityAttackScene& battle) {
  const GameData::PlayerData& player = GameData::PlayerData::Instance();
  const bool gold = isLost(battle, "Gold", battle.resourcesBefore.gold, player.max_gold()),
             food = isLost(battle, "Elixir", battle.resourcesBefore.food, player.max_food());
  return gold && food ? textOf("UI_Result_Full")
         : gold       ? textOf("UI_Result_FullGold")
         : food       ? textOf("UI_Result_FullFood")
                      : "";
}

// How a raid changes the honour of both players.
struct HonourChange {
  int32_t attacker = 0, defender = 0;
};

HonourChange honourChangeOfRecord() {
  const CityFightResult& result = Recorder::Instance().cityResult;
  const GameBattle::BattleDefenderItem& defender = *GameBattle::BattleData::Instance().Defender;
  const int32_t honour = std::abs(result.Honour);
  // The defender can't lose more honour than they had.
  if (result.isCityBattleWin) return {honour, -std::min(honour, defender.PlayerData.honorScore)};
  // With a certain law, the defender can gain a different amount of honour than the attacker loses.
  return {-honour, result.IsHaveHonorBuff == 1 ? defender.CityFailHonor() : honour};
}

}  // namespace

// After a replay, returns the recorded result. After a battle, the gains come from the service. Until they arrive,
// returns the loot that the client has calculated.
RaidOutcome RaidViewModel::outcome() {
  const CityFightResult& seen = Recorder::Instance().cityResult;
  const HonourChange honour = honourChangeOfRecord();
  RaidOutcome outcome{.stars = seen.CityStars,
      .opponent = GameBattle::BattleData::Instance().Defender->PlayerData.name,
      .gains = gainsOf(seen.PlunderGold, seen.PlunderFood, honour.attacker),
      .facts = textOf("UI_Raid_Facts", {seen.BuildingDestoryPercent, seen.KillHeroNumber}),
      .isDefence = GameBattleHelper::IsOwnDefence(),
      // An interrupted raid has no result.
      .isWhole =
          !RecordFactory::IsRecording() || (seen.CityBattleResult != 0 && battleState().Frame >= seen.CityOverFrame),
      .defenders = static_cast<int32_t>(GameBattle::BattleManager::Instance().EnemyHeroBattleStatisticalList.size())};
  if (outcome.isDefence) {
    outcome.opponent = GameBattle::BattleData::Instance().Attacker->name;
    outcome.gains = gainsOf(-seen.PlunderGold, -seen.PlunderFood, honour.defender);
  }
  const auto battle = KvLib::GameSceneManager::Instance().Cur<CityAttackScene>();
  if (!battle || RecordFactory::IsRecording()) return outcome;
  outcome.stars = battleState().BattleStar;
  const int32_t heroes = battleState().KillHeroNumber;
  outcome.facts = battle->sceneParam->BattleSort == BattleSort::HeroBattle
                      ? textOf("UI_Raid_Heroes", {heroes})
                      : textOf("UI_Raid_Facts", {battle->BuildingDestoryPercent(), heroes});
  auto gains = mergeEqualGains(QDNWDef::DefInstance::createDefReqs(battle->gains));
  // Gains first, then losses.
  std::ranges::stable_partition(gains, [](const QDNWDef::DefReq& gain) { return gain.num > 0; });
  const PlunderResult& loot = battle->result;
  outcome.gains = gains.empty() && battle->paysLoot() ? gainsOf(loot.PlunderGoldNum, loot.PlunderFoodNum, 0)
                                                      : DisplayItems::gains(gains);
  outcome.hint = battle->newRankText.empty() ? hintAtStores(*battle) : battle->newRankText;
  outcome.mode = battle->sceneParam->BattleMode;
  // If a new week has begun during the battle, the player gets the prize at once.
  if (outcome.mode == BattleModeType::EventStagePev && battle->gains.empty()) outcome.hint = textOf("UI_Result_Prize");
  outcome.isOfHeroes = battle->sceneParam->BattleStyle < BattleStyle::SpellBattle;
  return outcome;
}

Offer RaidViewModel::search() {
  const int32_t honour = player().Honor();
  std::string section;
  for (const MatchTableItem& each : ExcelData::GetMatchDic())
    if (each.Cup_min <= honour) section = textOf(each.NameTextID);
  Offer search{.name = textOf("UI_Search_Section", {section, honour}),
      .info = textOf("UI_Search_Rules"),
      .icon = iconOf(IconType::BuildOperatButton, "main_Attack"),
      .costs = CostLine::of({{"Res", "Gold", GameBattleHelper::NextSearchCost()}})};
  search.needsFunction("Button_lueduo");
  return search;
}

std::vector<Offer> RaidViewModel::surprises() {
  std::vector<Offer> offers;
  for (const ItemTableItem& row : ExcelData::GetItemDic()) {
    if (row.SneakAttackSuccessRate <= 0) continue;
    const std::string id(row.ListID);
    Offer offer{.tid = id,
        .name = textOf(row.NameTextID),
        .info = textOf("UI_Raid_Chance", {toInt(row.SneakAttackSuccessRate * 100 + 0.5f)}),
        .icon = iconOf(IconType::ItemIcon, std::string(row.Icon)),
        .held = GameData::PlayerItemData::Instance().GetNum(id)};
    offer.time = textOf("UI_Market_Held", {offer.held});
    offer.needs(offer.held > 0, "UI_Market_None");
    offers.push_back(std::move(offer));
  }
  return offers;
}

// Tries a surprise attack. The clock stops until the service answers. The player can try it only once, before the
// battle starts.
void RaidViewModel::surprise(const std::string& item) {
  const auto battle = KvLib::GameSceneManager::Instance().Cur<CityAttackScene>();
  GameBattle::BattleManager& manager = GameBattle::BattleManager::Instance();
  // If the player has retreated before the attack, the battle is over without having started.
  if (!battle || manager.IsBattleStart || battleState().isBattleOver || std::exchange(manager.isSneaked, true)) return;
  battle->TimePause = true;
  BuildingAddress::townHall().send(C2S_Sneak_Raid{item});
}

namespace {

// Fills the fields that raids by the player and raids on the player have in common.
template <class Report>
RaidReport shown(const Report& raid) {
  return {.heroes = raid.TargetHeroList,
      .reportTime = raid.ReportTime,
      .name = raid.TargetName,
      .head = raid.Head,
      .time = TimeHelper::GetDateText(WallTime(std::chrono::milliseconds(raid.ReportTime))),
      .facts = textOf("UI_Raid_Destroyed", {raid.IncityDestory}),
      .level = raid.TargetLevel,
      .stars = raid.IncityStar};
}

}  // namespace

std::vector<RaidReport> RaidViewModel::reports() {
  std::vector<RaidReport> reports;
  for (const LocalRecordModel& raid : LocalRecordModel::all()) {
    RaidReport& report = reports.emplace_back(shown(raid));
    report.player = std::strtoll(raid.UserID.c_str(), nullptr, 10);
    report.mark = std::to_string(raid.ReportTime);
    report.isWin = raid.IsWin;
    // Older versions stored lost honour as a positive number.
    report.gains = gainsOf(raid.GetGold, raid.GetFood, raid.IsWin ? raid.IncityHonor : -std::abs(raid.IncityHonor));
  }
  // The service keeps only the latest reports. It refuses a revenge without its report.
  std::vector<BattleReportModel> suffered;
  for (const auto& [time, raid] : BattleReportModel::DefenceBattleReports()) suffered.push_back(raid);
  std::ranges::sort(suffered, std::greater(), &BattleReportModel::ReportTime);
  suffered.resize(std::min(suffered.size(), static_cast<size_t>(Globals::number("BATTLE_LOG_NUM"))));
  for (const BattleReportModel& raid : suffered) {
    RaidReport& report = reports.emplace_back(shown(raid));
    report.isSuffered = true;
    report.player = raid.TargetUserId;
    report.mark = raid.ReportGetID;
    report.isWin = !raid.IsWin;
    report.canRevenge = raid.revenge == BattleReportModel::REVENGER_TRUE;
    if (raid.replayVersion != Globals::number("BATTLE_REPLAY_DEF_VERSION")) report.noReplay = textOf("UI_Replay_Old");
    report.gains = gainsOf(-raid.GetGold, -raid.GetFood, -raid.IncityHonor);
  }
  std::ranges::stable_sort(reports, std::greater(), &RaidReport::reportTime);
  return reports;
}

bool RaidViewModel::hasReports() {
  return !LocalRecordModel::all().empty() || !BattleReportModel::DefenceBattleReports().empty();
}

const MemberTable<RaidOutcome> kRaidOutcome = Members<&RaidOutcome::stars, &RaidOutcome::opponent, &RaidOutcome::gains,
    &RaidOutcome::facts, &RaidOutcome::hint, &RaidOutcome::isOfHeroes, &RaidOutcome::isDefence, &RaidOutcome::isWhole,
    &RaidOutcome::defenders, &RaidOutcome::mode>{};
const MemberTable<RaidReport> kRaidReport =
    Members<&RaidReport::isSuffered, &RaidReport::canRevenge, &RaidReport::noReplay, &RaidReport::player,
        &RaidReport::heroes, &RaidReport::mark, &RaidReport::name, &RaidReport::head, &RaidReport::time,
        &RaidReport::facts, &RaidReport::level, &RaidReport::stars, &RaidReport::isWin, &RaidReport::gains>{};
const MemberTable<RaidViewModel> kRaidViewModel = Members<&RaidViewModel::outcome, &RaidViewModel::search,
    &RaidViewModel::surprises, &RaidViewModel::surprise, &RaidViewModel::reports, &RaidViewModel::hasReports>{};

}  // namespace Ostra
