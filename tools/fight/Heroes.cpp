#include "fight/Heroes.h"

#include <map>

#include "fight/Fight.h"
#include "fight/HeadlessClient.h"
#include "fight/OpponentBattleSimulator.h"
#include "match/BattleState.h"
#include "modes/arena/ArenaScene.h"
#include "net/messages/Battles.h"
#include "world/Random.h"

namespace Ostra {

namespace {

using Heroes = std::vector<std::string>;

struct HeroWinCount {
  int32_t fought = 0, won = 0, stars = 0;
};
using ResultsByHero = std::map<std::string, HeroWinCount>;

void count(ResultsByHero& counts, const Heroes& heroes, int32_t stars) {
  for (const std::string& hero : heroes) {
    HeroWinCount& record = counts[hero];
    ++record.fought;
    record.won += stars > 0;
    record.stars += stars;
  }
}

Heroes shuffled(int32_t luck) {
  Random random(static_cast<uint64_t>(luck));
  Heroes heroes = Fight::heroes();
  for (auto left = static_cast<int32_t>(heroes.size()); left > 1; --left)
    std::swap(heroes[static_cast<size_t>(left - 1)], heroes[static_cast<size_t>(random.whole(0, left))]);
  return heroes;
}

ResultsByHero inArena(HeadlessClient& client, int32_t heroes, int32_t level, int32_t tries, int32_t seed) {
  const ArenaModeConfig& mode = *ArenaModeConfig::of(BattleModeType::Arena);
  ResultsByHero counts;
  for (int32_t luck = seed; luck < seed + tries; ++luck) {
    const Heroes all = shuffled(luck);
    const Heroes own(all.begin(), all.begin() + heroes), others(all.begin() + heroes, all.begin() + 2 * heroes);
    const int32_t stars =
        playArenaBattle([&] { client.step(); }, mode, client.sideOf(own, level), client.sideOf(others, level), luck);
    count(counts, own, stars);
    count(counts, others, stars > 0 ? 0 : 1);
  }
  return counts;
}

ResultsByHero inRaids(HeadlessClient& client, int32_t tries, int32_t seed) {
  constexpr int32_t kHeroes = 4, kLevel = 10, kCityLevel = 7;
  ResultsByHero counts;
  for (int32_t luck = seed; luck < seed + tries; ++luck) {
    Json match;
    // Repeats a search that finds no city.
    while (!match.is_object() || !match.as_object().contains("oppHeros")) {
      client.wakeUp(kCityLevel, std::vector(kHeroes, kLevel), luck);
      match = client.ask(C2S_Search_opponents{"0", 0});
    }
    Heroes heroes = shuffled(luck);
    heroes.resize(kHeroes);
    match.as_object()["heros"] = client.sideOf(heroes, kLevel).at("heros");
    playRaid([&] { client.step(); }, match, luck);
    count(counts, heroes, battleState().BattleStar);
  }
  return counts;
}

}  // namespace

void printHeroes(HeadlessClient& client, int32_t tries, int32_t seed) {
  ResultsByHero three = inArena(client, 3, 10, tries, seed), five = inArena(client, 5, 20, tries, seed),
                raids = inRaids(client, tries, seed);
  const auto told = [](const HeroWinCount& count) { return fmt::format("{} of {}", count.won, count.fought); };
  constexpr const char* kLine = "{:<14}{:>14}{:>14}{:>14}{:>8}\n";
  fmt::print(kLine, "Won by", "arena of 3", "arena of 5", "raids", "stars");
  for (const std::string& hero : Fight::heroes())
    fmt::print(kLine, hero, told(three[hero]), told(five[hero]), told(raids[hero]), raids[hero].stars);
}

}  // namespace Ostra
