#include "fight/Strengths.h"

#include <functional>
#include <map>

#include "fight/HeadlessClient.h"
#include "fight/OpponentBattleSimulator.h"
#include "fight/StageBattles.h"
#include "match/BattleState.h"
#include "net/messages/Battles.h"
#include "record/Recorder.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/StageTableItem.h"
#include "tables/buildingsTableItem.h"

namespace Ostra {

namespace {

using Battle = std::function<bool(int32_t heroes, int32_t level, int32_t number)>;

// Finds the level from which a number of heroes wins at least half of the battles.
class WinningLevelSearch {
public:
  WinningLevelSearch(const Battle& battle, int32_t heroes, int32_t tries)
      : battle_(battle), heroes_(heroes), tries_(tries) {}

  int32_t from(int32_t level) {
    while (level < kMost && !isWon(level)) level += 2;
    while (level > 1 && isWon(level - 1)) --level;
    return level;
  }

private:
  static constexpr int32_t kMost = 60;

  // Returns true if the heroes win at least half of their battles at this level. Counts the battles at the two levels
  // below and above it, too, because a few battles at a single level would depend too much on luck.
  bool isWon(int32_t level) {
    constexpr int32_t kBeside = 2;
    int32_t won = 0, fought = 0;
    for (int32_t each = std::max(level - kBeside, 1); each <= std::min(level + kBeside, kMost); ++each) {
      won += winsAt(each);
      fought += tries_;
    }
    return 2 * won >= fought;
  }

  int32_t winsAt(int32_t level) {
    const auto [wins, isNew] = wins_.try_emplace(level, 0);
    for (int32_t number = 0; isNew && number < tries_; ++number) wins->second += battle_(heroes_, level, number);
    return wins->second;
  }

  const Battle& battle_;
  const int32_t heroes_, tries_;
  std::map<int32_t, int32_t> wins_;  // number of victories, by the heroes' level
};

// Returns the usual numbers of attacking heroes at about this level. For example, some players attack with 4 heroes,
// and others with 5.
std::set<int32_t> lineupsAt(int32_t level) {
  const int32_t least = Stages::lineupAgainst(level - 4).heroes, most = Stages::lineupAgainst(level + 2).heroes;
  std::set<int32_t> sizes;
  for (const Feat_levelTableItem& rank : ExcelData::GetFeat_levelDic())
    if (sizes.empty() || (rank.AttackHeroNum >= least && rank.AttackHeroNum <= most)) sizes.insert(rank.AttackHeroNum);
  if (*sizes.begin() < least) sizes.erase(sizes.begin());
  return sizes;
}

int32_t goldIn(const Json& match) {
  int32_t gold = 0;
  for (const Json& building : match.at("oppCity").at("instances").as_array())
    for (const Json& stored : building.at("sg").as_array())
      if (stored.at("t") == "Gold") gold += jsonInteger<int32_t>(stored.at("m"));
  return gold;
}

struct Loot {  // the gold that raids took, in percent of the gold that they could take
  int32_t raids = 0, sum = 0;
  int32_t average() const { return raids > 0 ? sum / raids : 0; }
};

// For each usual size of a lineup, prints the level at which the heroes win half of the battles. A battle that is a
// raid also adds to `loot`.
void print(const std::string& where, const Battle& battle, int32_t level, int32_t tries, Loot& loot) {
  for (const int32_t heroes : lineupsAt(level)) {
    loot = {};
    level = WinningLevelSearch(battle, heroes, tries).from(level);
    fmt::print("{} {} {} {}\n", where, heroes, level, loot.average());
    std::fflush(stdout);
  }
}

}  // namespace

void printStrengths(HeadlessClient& client, const std::set<std::string>& wanted, int32_t tries, int32_t seed) {
  const auto step = [&] { client.step(); };
  std::set<std::string> unknown = wanted;
  const auto isWanted = [&](const std::string& where) {
    unknown.erase(where);
    return wanted.empty() || wanted.contains(where);
  };
  Loot loot;
  for (const StageBattle& trial : StageBattle::all()) {
    const StageTableItem* const stage = ExcelData::GetStageDic().find(trial.id);
    if (!stage || !isWanted(stage->StageFile.str())) continue;
    const auto battle = [&](int32_t heroes, int32_t level, int32_t number) {
      HeadlessClient::lineUp(heroes, level, 3 * number);
      return trial.fight(step, seed + number).stars > 0;
    };
    print(stage->StageFile.str(), battle, trial.level, tries, loot);
  }
  for (const buildingsTableItem& hall : ExcelData::GetbuildingsDic()) {
    const std::string where = fmt::format("raid_{}", hall.Level);
    if (hall.BuildingCodenameClient != "TownHall" || !isWanted(where)) continue;
    const auto battle = [&](int32_t heroes, int32_t level, int32_t number) {
      Json match;
      // Repeats a search that finds no city.
      while (!match.is_object() || !match.as_object().contains("oppHeros")) {
        client.wakeUp(std::max(hall.CityLevel, 2), std::vector(heroes, level), seed + number);
        match = client.ask(C2S_Search_opponents{"0", 0});
      }
      playRaid(step, match, seed + number);
      loot.sum += 100 * Recorder::Instance().cityResult.PlunderGold / std::max(goldIn(match), 1);
      ++loot.raids;
      return battleState().BattleStar > 0;
    };
    print(where, battle, hall.CityLevel, tries, loot);
  }
  if (!unknown.empty()) throw Error("Unknown map or raid '{}'. Use names such as town_23 or raid_6.", *unknown.begin());
}

}  // namespace Ostra
