#include "ranks/RankLists.h"

#include <algorithm>

#include "core/EventHelper.h"
#include "heroes/LineupHelper.h"
#include "modes/arena/ArenaViewModel.h"
#include "net/HttpMessage.h"
#include "net/ServerPath.h"
#include "reflection/Type.h"
#include "state/GameRules.h"
#include "state/ItemHelpers.h"
#include "state/JsonNeeds.h"
#include "state/PlayerData.h"
#include "tables/head_iconTableItem.h"

namespace Ostra {

namespace {

// The differences between the kinds of lists. A new list needs a row in kRankListConfigs.
struct RankListConfig {
  RankKind kind = {};
  const WebServiceUrl& path;
  // Returns the player's current score. For lists without scores, returns the player's rank. null: only the server
  // knows the score.
  int32_t (*own)() = nullptr;
  int32_t (*score)(int32_t) = nullptr;  // converts the server's number to the score; null: the number is the score
  const char *rank = "rank", *name = "userName";
  bool hasScore = true;
};

int32_t ownHonour() { return player().Honor(); }
int32_t ownStrength() { return LineupHelper::GetLineupBattleValue(BattleLineupType::Attack); }
int32_t ownLevel() { return player().level(); }
int32_t ownPlace() { return ArenaViewModel::Instance().place(BattleModeType::Arena); }

const RankListConfig kRankListConfigs[] = {
    {RankKind::Plunder, ServerPath::GetRank, &ownHonour},
    {RankKind::Fight, ServerPath::GetFightRank, &ownStrength},
    {RankKind::Level, ServerPath::GetRankLevel, &ownLevel, &ExpToLevelHelper::ExpToLevel},
    {RankKind::Pvp, ServerPath::GetArenaRank, &ownPlace, nullptr, "ranking", "name", false},
    {RankKind::Rival, ServerPath::ActivityRank, &ownHonour},
    {RankKind::Add, ServerPath::GetRankAdd},
    {RankKind::Cost, ServerPath::GetRankCost},
    {RankKind::BattleStar, ServerPath::GetRankBattleStar},
    {RankKind::TrainUnit, ServerPath::getRankTrainUnit},
};

const RankListConfig& rankListConfigOf(RankKind kind) {
  const auto found = std::ranges::find(kRankListConfigs, kind, &RankListConfig::kind);
  if (found == std::end(kRankListConfigs)) throw Error("Unknown RankKind {}", static_cast<int32_t>(kind));
  return *found;
}

// Sorts the heroes by their slots in the lineup. Lists with scores begin with the last slot, the arena's list with the
// first.
void sortHeroes(std::vector<RankListHero>& heroes, const RankListConfig& by) {
  if (by.hasScore)
    std::ranges::stable_sort(heroes, std::greater(), &RankListHero::AttackIndex);
  else
    std::ranges::stable_sort(heroes, std::less(), &RankListHero::AttackIndex);
}

RankListHero heroOf(const Json& json) {
  return {.ID = needLong(json, "heroId"),
      .HeroCodeName = needText(json, "codename"),
      .HeroStar = needInt(json, "advance"),
      .HeroLevel = needInt(json, "level"),
      .HeroTupoLevel = needInt(json, "tupoCount"),
      .AttackIndex = needInt(json, "attackIndex")};
}

RankListModel playerOf(const Json& json, const RankListConfig& by) {
  constexpr size_t kShownHeroes = 8;
  RankListModel row{.Rank = needInt(json, by.rank),
      .UserID = needLong(json, "userId"),
      .UserName = needText(json, by.name),
      .VipLevel = needInt(json, "vipLevel"),
      .title = needText(json, "title"),
      .activityTitle = member(json, "activityTitle") ? needText(json, "activityTitle") : "",
      .head = needText(json, "head")};
  if (by.hasScore) row.Score = by.score ? by.score(needInt(json, "score")) : needInt(json, "score");
  row.isMyself = row.UserID == player().UserLongId();
  if (const Json* const heroes = member(json, "heros"); heroes && !heroes->is_null())
    for (const Json& hero : heroes->as_array())
      if (row.RankHeroList.size() < kShownHeroes) row.RankHeroList.push_back(heroOf(hero));
  sortHeroes(row.RankHeroList, by);
  return row;
}

RankListModel ownRow(const RankListConfig& by, const RankList& before) {
  const head_iconTableItem* const head = player().HeadModel().HeadTableItem;
  RankListModel row{.Rank = by.hasScore ? before.ownRank : by.own(),
      .UserID = player().UserLongId(),
      .UserName = player().name(),
      .VipLevel = player().Vip_Level(),
      .Score = !by.hasScore ? 0
               : by.own     ? by.own()
                            : before.own.Score,
      .title = player().Title(),
      .activityTitle = player().ActivityTitle(),
      .head = head ? std::string(head->ListID) : player().Head(),
      .isMyself = true};
  if (!by.hasScore) return row;  // for the arena, the server sends the player's heroes
  constexpr auto kAttack = BattleLineupType::Attack;
  for (const auto& hero : LineupHelper::GetHeroDataList(kAttack))
    row.RankHeroList.push_back({.ID = hero->GUID,
        .HeroCodeName = hero->ListID,
        .HeroStar = hero->Star,
        .HeroLevel = hero->Level,
        .HeroTupoLevel = hero->tupoCount,
        .AttackIndex = GameData::LineupData::Instance().GetAttackIndex(kAttack, hero->GUID)});
  sortHeroes(row.RankHeroList, by);
  return row;
}

}  // namespace

void RankLists::ask(RankKind kind) {
  const int32_t hall = GameUtility::playerProgress().hall;
  const std::string address = rankListConfigOf(kind).path({player().UserLongId(), static_cast<int32_t>(kind), 0});
  if (address.empty()) return;  // for example if the player has logged out while the screen was opening
  HttpMessage::RequestHttp(
      address, HttpMethods::Get, "", Callback<const std::string&>([this, kind, hall](const std::string& answer) {
        read(kind, parseJson(answer, "a rank list"));
        lists_[kind].hall = hall;
        EventHelper::Do(OnChange);
      }));
}

RankList& RankLists::listOf(RankKind kind) {
  RankList& list = lists_[kind];
  if (list.own.UserID != player().UserLongId()) list = {};
  return list;
}

void RankLists::read(RankKind kind, const Json& players) {
  const RankListConfig& by = rankListConfigOf(kind);
  RankList& list = listOf(kind);
  list.players.clear();
  list.own = ownRow(by, list);
  for (const Json& json : players.as_array()) {
    const RankListModel& row = list.players.emplace_back(playerOf(json, by));
    if (!row.isMyself) continue;
    list.own.Rank = list.ownRank = row.Rank;
    if (!by.own) list.own.Score = row.Score;
    if (!by.hasScore) list.own.RankHeroList = row.RankHeroList;
  }
  std::ranges::stable_sort(list.players, std::less(), &RankListModel::Rank);
}

const EnumTable<RankKind> kRankKind = Members<RankKind::Plunder, RankKind::Fight, RankKind::Level, RankKind::Pvp,
    RankKind::Rival, RankKind::Add, RankKind::Cost, RankKind::BattleStar, RankKind::TrainUnit>{};
const MemberTable<RankListHero> kRankListHero = Members<&RankListHero::ID, &RankListHero::HeroCodeName,
    &RankListHero::HeroStar, &RankListHero::HeroLevel, &RankListHero::HeroTupoLevel, &RankListHero::AttackIndex>{};
const MemberTable<RankList> kRankList = Members<&RankList::players, &RankList::own, &RankList::ownRank>{};
const MemberTable<RankLists> kRankLists =
    Members<&RankLists::Instance, &RankLists::ask, &RankLists::OnChange, &RankLists::of>{};

}  // namespace Ostra
