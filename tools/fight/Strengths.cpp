#include "fight/Strengths.h"

#include <functional>
#include <vector>

#include "fight/HeadlessClient.h"
#include "fight/OpponentBattleSimulator.h"
#include "fight/StageBattles.h"
#include "fight/WinningCurve.h"
#include "match/BattleState.h"
#include "modes/StageScene.h"
#include "net/messages/Battles.h"
#include "record/Recorder.h"
#include "tables/ExcelData.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/buildingsTableItem.h"

namespace Ostra {

namespace {

struct BattleResult {
  bool isWon = false;
  int32_t loot = 0;  // raids: gold that the heroes took, in percent of the gold that they could take
};
using Battle = std::function<BattleResult(int32_t heroes, int32_t level, int32_t number)>;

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

// For each of these sizes of a lineup, plays up to `tries` battles and prints the levels at which the heroes win half
// and 8 of 10 battles. Most battles are played at these two levels, in turns of ten with different heroes.
void print(const std::string& where, const Battle& battle, const std::set<int32_t>& sizes, int32_t tries) {
  constexpr double kHalf = 0.5;
  constexpr double kSafe = 0.85;  // a little more than 8 of 10, because the measured level may be one too low
  constexpr int32_t kTurn = 10, kSimilar = 2;
  for (const int32_t heroes : sizes) {
    WinningCurve curve;
    std::vector<std::pair<int32_t, int32_t>> loots;  // levels of the heroes, and their loot
    for (int32_t number = 0; number < tries && !(curve.isSureOf(kHalf) && curve.isSureOf(kSafe)); ++number) {
      const int32_t level = curve.levelFor(number / kTurn % 2 == 0 ? kHalf : kSafe);
      const BattleResult result = battle(heroes, level, number);
      curve.learn(level, result.isWon);
      loots.emplace_back(level, result.loot);
    }
    const int32_t half = curve.levelFor(kHalf);
    int32_t loot = 0, raids = 0;
    for (const auto& [level, percent] : loots) {
      if (std::abs(level - half) > kSimilar) continue;
      loot += percent;
      ++raids;
    }
    fmt::print("{} {} {} {} {}\n", where, heroes, half, curve.levelFor(kSafe), loot / std::max(raids, 1));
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
  for (const StageBattle& trial : StageBattle::all()) {
    if (trial.strength == 0 || !isWanted(trial.id)) continue;
    const auto battle = [&](int32_t heroes, int32_t level, int32_t number) {
      HeadlessClient::lineUp(heroes, level, 3 * number);
      return BattleResult{trial.fight(step, seed + number).stars > 0};
    };
    std::set<int32_t> sizes = {std::min(Stages::lineupAgainst(trial.level).heroes, trial.mostHeroes)};
    // Simulated players fight in the campaign, also with fewer or more heroes than usual.
    if (trial.mode->mode == BattleModeType::WorldMapStagePve) sizes.merge(lineupsAt(trial.level));
    print(trial.id, battle, sizes, tries);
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
      return BattleResult{
          battleState().BattleStar > 0, 100 * Recorder::Instance().cityResult.PlunderGold / std::max(goldIn(match), 1)};
    };
    print(where, battle, lineupsAt(hall.CityLevel), tries);
  }
  if (!unknown.empty())
    throw Error("Unknown stage or raid '{}'. Use names such as Tower_5 or raid_6.", *unknown.begin());
}

}  // namespace Ostra
