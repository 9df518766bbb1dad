#include "modes/arena/ArenaViewModel.h"

#include "account/ModeServerMessages.h"
#include "account/PlayerInfo.h"
#include "core/EventHelper.h"
#include "heroes/BuildingAddress.h"
#include "heroes/LineupHelper.h"
#include "heroes/LineupServerMessage.h"
#include "heroes/PerformingData.h"
#include "match/BattleData.h"
#include "modes/arena/ArenaScene.h"
#include "modes/arena/PerformingHelper.h"
#include "net/HttpMessage.h"
#include "net/ServerPath.h"
#include "net/messages/Battles.h"
#include "reflection/Type.h"
#include "rules/Daily.h"
#include "scenes/GameSceneManager.h"
#include "state/CityPropertyValueData.h"
#include "state/GameRules.h"
#include "state/GameTimeManager.h"
#include "state/JsonNeeds.h"
#include "state/PlayerData.h"
#include "state/UnlockFunctionHelper.h"
#include "tables/CareerTableItem.h"
#include "tables/ExcelData.h"
#include "tables/Globals.h"
#include "tables/townhall_levelsTableItem.h"
#include "ui/Screens.h"
#include "viewmodels/HeroViewModel.h"

namespace Ostra {

using GameData::PerformingData;

namespace {

bool isDrill(BattleModeType mode) { return mode == BattleModeType::Preforming; }
std::string lockOf(BattleModeType mode) {  // returns a text about the missing requirement; empty: unlocked
  return UnlockFunctionHelper::LockText(isDrill(mode) ? "Map_Drill" : "Map_Arena");
}
BattleLineupType lineupOf(BattleModeType mode) {
  return isDrill(mode) ? PerformingHelper::battleLineupType : BattleLineupType::Arena;
}

}  // namespace

ArenaViewModel::ArenaViewModel() { GameTimeManager::Instance().OnNextDay += {this, &ArenaViewModel::handleOnNextDay}; }

void ArenaViewModel::read(const Json& city) {
  const Json* const arena = member(city, "arena");
  setRank(arena && member(*arena, "rank") ? needInt(*arena, "rank") : 0);
  battlesToday_ = arena && member(*arena, "times") ? needInt(*arena, "times") : 0;
}

void ArenaViewModel::setRank(int32_t place) {
  rank_ = place;
  rankList_.clear();  // the list contains the player's old rank
}

// --- Answers of the server.

void ArenaViewModel::ask(BattleModeType mode) {
  if (!lockOf(mode).empty()) return;
  if (!isDrill(mode))
    return void(HttpMessage::RequestHttp(ServerPath::GetArenaRank({player().UserLongId()}), HttpMethods::Get, "",
        {this, &ArenaViewModel::readRankList}));
  ServerMessages::PerformingServerMessage::Instance().SendC2S_ArenaRank_Get_Info([this] { EventHelper::Do(OnChange); });
}

void ArenaViewModel::readRankList(const std::string& answer) {
  rankList_.clear();
  const Json players = parseJson(answer, "the arena's rank list");
  for (const Json& json : players.as_array()) {
    rankList_.emplace_back().FillFromArena(json);
    // Another player may have won the place in the meantime.
    if (rankList_.back().UserID == player().UserLongId()) rank_ = rankList_.back().Index;
  }
  EventHelper::Do(OnChange);
}

// --- Data for the screens.

std::vector<ArenaListModel> ArenaViewModel::opponents(BattleModeType mode) const {
  if (!isDrill(mode)) return ArenaListModel::opponents(rankList_, rank_);
  const auto& opponent = PerformingData::Instance().OppArenaSimVO;
  return opponent ? std::vector{ArenaListModel(*opponent)} : std::vector<ArenaListModel>();
}

int32_t ArenaViewModel::place(BattleModeType mode) const {
  return isDrill(mode) ? PerformingData::Instance().CurRankValue : rank_;
}

int32_t ArenaViewModel::triesLeft(BattleModeType mode) const {
  return isDrill(mode) ? PerformingData::Instance().RemainingCount()
                       : rules::triesLeft(Globals::number("ARENA_DAILY_TIMES"), battlesToday_);
}

std::string ArenaViewModel::rules(BattleModeType mode) const {
  if (!isDrill(mode)) return {};
  std::string barred;
  for (const std::string& id : PerformingData::Instance().LimitCareers)
    if (const CareerTableItem* const career = ExcelData::GetCareerTableItem(id))
      barred += (barred.empty() ? "" : "、") + textOf(career->NameTextID);
  const std::string wanted = textOf("UI_Drill_Rules", {PerformingHelper::Instance().HeroNum()});
  return barred.empty() ? wanted : wanted + textOf("UI_Drill_Barred", {barred});
}

std::string ArenaViewModel::prize() const {
  const PerformingData& drill = PerformingData::Instance();
  const std::string prize = drill.GetCurRankReward(drill.CurRankValue);
  if (prize.empty()) return textOf("UI_Drill_NoPrize", {Globals::number("PVP_LIMIT_BATTLE_SHOW_LIMIT_NUM") - 1});
  std::string won;
  for (const QDNWDef::DefReq& gain : QDNWDef::DefInstance::createDefReqs(prize))
    won += fmt::format("{}{}×{}", won.empty() ? "" : "，", DisplayItems::of(gain.type, gain.codename).name, gain.num);
  return textOf("UI_Drill_Prize", {won});
}

// Returns the price of another attempt at the drill; `num` is 0 if the player can't buy any today.
static CostLine extraTry(int32_t left) {
  const PerformingData& drill = PerformingData::Instance();
  return rules::mayBuyTry(left, drill.BuyCount, drill.MaxCanBuyCount()) ? CostLine::ofReq("req_limit_try").at(0)
                                                                        : CostLine();
}

std::string ArenaViewModel::missing(BattleModeType mode) const {
  if (const std::string lock = lockOf(mode); !lock.empty()) return lock;
  if (const int32_t left = triesLeft(mode); left <= 0) {
    const int32_t gems = isDrill(mode) ? extraTry(left).num : 0;
    return gems > 0 ? textOf("UI_Arena_TryForGems", {gems}) : textOf("UI_Arena_NoTries");
  }
  if (isDrill(mode)) {
    const PerformingHelper& lineup = PerformingHelper::Instance();
    return lineup.isReady()      ? ""
           : lineup.isComplete() ? textOf("UI_Drill_Misfit")
                                 : textOf("UI_Arena_Incomplete", {lineup.HeroNum()});
  }
  return LineupHelper::GetHeroDataList(lineupOf(mode)).empty() ? textOf("UI_Arena_Empty") : "";
}

int32_t ArenaViewModel::priceOfTry(BattleModeType mode) const {
  const CostLine price = isDrill(mode) ? extraTry(triesLeft(mode)) : CostLine();
  return price.isEnough ? price.num : 0;
}

int32_t ArenaViewModel::ownStrength(BattleModeType mode) { return LineupHelper::GetLineupBattleValue(lineupOf(mode)); }

std::vector<Offer> ArenaViewModel::heroes() {
  return HeroViewModel::standIns(BattleLineupType::Arena, [](const HeroData& hero) {
    const bool isThere = GameData::LineupData::Instance().IsInLineup(BattleLineupType::Arena, hero.GUID);
    return isThere ? textOf("HeroListItemUI_BeUsed") : "";
  });
}

int32_t ArenaViewModel::places() {
  const townhall_levelsTableItem* const hall = GameUtility::townHallRow();
  return hall ? hall->ArenaNum : 0;
}

// --- Actions of the player.

namespace {

// Fills the lineup with the strongest heroes, as many as the level of the town hall allows. Heroes that stay in the
// lineup keep their slots.
void lineUpForArena() {
  constexpr auto kArena = BattleLineupType::Arena;
  std::vector<std::shared_ptr<HeroData>> best =
      PerformingHelper::strongest(kArena, [](const HeroData&) { return true; });
  best.resize(std::min(best.size(), static_cast<size_t>(ArenaViewModel::places())));
  LineupServerMessage& server = LineupServerMessage::Instance();
  for (const auto& there : LineupHelper::GetHeroDataList(kArena))
    if (std::ranges::count(best, there->GUID, &HeroData::GUID) == 0)
      server.SendC2S_Hanger_Remove_Lineup(kArena, there->GUID);
  const auto& lineups = GameData::LineupData::Instance();
  int32_t place = 1;
  for (const auto& hero : best) {
    if (lineups.IsInLineup(kArena, hero->GUID)) continue;
    while (lineups.IsInLineupByAttackIndex(kArena, place)) ++place;
    server.SendC2S_Hanger_Add_Lineup(kArena, hero->GUID, 0, 0, place);
  }
}

}  // namespace

// Returns true if the client has no data about the drill yet, or only data about a season that has ended.
static bool isOutdated(BattleModeType mode) { return isDrill(mode) && PerformingData::Instance().secondsLeft() == 0; }

void ArenaViewModel::lineUp(BattleModeType mode) {
  if (isOutdated(mode)) return ask(mode);
  if (isDrill(mode))
    PerformingHelper::Instance().OneKeyHeroPalying();
  else
    lineUpForArena();
  EventHelper::Do(OnChange);
}

void ArenaViewModel::challenge(BattleModeType mode, int64_t opponent) {
  if (isOutdated(mode)) return ask(mode);
  const ArenaModeConfig* const kind = ArenaModeConfig::of(mode);
  if (!kind || !missing(mode).empty()) return;
  const C2S_Battle_Begin begins{kind->scene, std::to_string(opponent)};
  BuildingAddress::townHall().ask<Json>(begins, [this, mode, kind](const Json& sides) {
    if (sides.is_null()) {  // the ranks have changed, so this opponent can't be challenged any more
      screens().DriftAlertName("UI_Arena_Changed");
      return ask(mode);
    }
    ++(isDrill(mode) ? PerformingData::Instance().AttackCount : battlesToday_);
    // The screen of the drill stays open until the battle is loaded. If the season ended now, the screen would ask for
    // the next one, and the service would take that as a retreat.
    PerformingData::Instance().OnTimer = {};
    ArenaScene::fight(*kind, sides);
  });
}

void ArenaViewModel::buyTry() {
  if (priceOfTry(BattleModeType::Preforming) == 0) return;
  BuildingAddress::townHall().send(C2S_ArenaRank_Buy());
  ++PerformingData::Instance().BuyCount;
  EventHelper::Do(OnChange);
}

// --- Results.

namespace {

// If the rank has changed and the player is still in the battle's scene, shows the old and the new rank in the result.
void showNewRank(int32_t before, int32_t place) {
  const auto battle = KvLib::GameSceneManager::Instance().Cur<ArenaScene>();
  if (!battle || before == place) return;
  battle->newRankText = textOf("UI_Result_Place", {before, place});
  EventHelper::Do(battle->OnResult);
}

}  // namespace

void ArenaViewModel::endArena(int32_t stars) {
  ArenaViewModel& arena = Instance();
  const int64_t opponent = GameBattle::BattleData::Instance().Defender->PlayerData.userId;
  BuildingAddress::townHall().ask<int32_t>(C2S_Arena_Battle_Result{opponent, stars}, [&arena](const int32_t& place) {
    constexpr const char* kBest = "ArenaRank";
    showNewRank(arena.rank_, place);
    arena.setRank(place);
    auto& counts = GameData::CityPropertyValueData::Instance();
    if (const int32_t best = counts.GetIntValue(kBest); best == 0 || place < best) counts.SetIntValue(kBest, place);
  });
}

// A winner gets the opponent's rank if it is better than their own.
void ArenaViewModel::endDrill(int32_t stars) {
  const int32_t opponentRank = GameBattle::BattleData::Instance().Defender->PlayerData.arenaRank;
  BuildingAddress::townHall().ask<Json>(C2S_ArenaRank_Battle_Result{stars}, [opponentRank, stars](const Json& next) {
    PerformingData& drill = PerformingData::Instance();
    if (stars > 0 && opponentRank > 0 && opponentRank < drill.CurRankValue)
      showNewRank(std::exchange(drill.CurRankValue, opponentRank), opponentRank);
    drill.RefOppArenaSimVO(next);
  });
}

const MemberTable<ArenaViewModel> kArenaViewModel =
    Members<&ArenaViewModel::Instance, &ArenaViewModel::OnChange, &ArenaViewModel::ask, &ArenaViewModel::opponents,
        &ArenaViewModel::place, &ArenaViewModel::triesLeft, &ArenaViewModel::rules, &ArenaViewModel::prize,
        &ArenaViewModel::missing, &ArenaViewModel::ownStrength, &ArenaViewModel::priceOfTry, &ArenaViewModel::buyTry,
        &ArenaViewModel::heroes, &ArenaViewModel::lineUp, &ArenaViewModel::challenge>{};

}  // namespace Ostra
