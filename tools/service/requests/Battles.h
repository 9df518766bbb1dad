#pragma once

#include "../City.h"
#include "rules/Loot.h"

// What all battles share. Each has a beginning, which pays and counts, and one result; a player has one open at a time.
// Who comes home soon and without a result only looked: see rules/Daily.h. Any other battle without one is lost, and so
// is each raid, which begins with its first fight.
namespace Ostra {

constexpr int32_t kMostStars = 3;

using rules::Loot;

struct Battle {
  std::string_view mode;
  std::string_view target{};  // the stage, or whom one fights
  City::Prices price{};
  std::string_view tries{};  // what counts them; none: nothing does
  int32_t triesADay = 0;     // 0: as many as he likes
  int32_t honour = 0;        // lost with it
  Loot loot{};               // what the opponent holds
  bool canSurprise = false;  // behind walls
};
void beginBattle(City& city, const Battle& battle);
// Its target. Refuses what can't have happened.
std::string endBattle(City& city, std::string_view mode, int32_t stars, const Loot& taken = {});
void leaveBattle(City& city);  // without a result
OpenBattle& openBattle(City& city);
bool isFighting(City& city, std::string_view mode);

void endShield(City& city);  // who fights others isn't protected any more

Json& triesOf(City& city, std::string_view what);  // today
void beginBattlesOfDay(City& city);

// What more stars bring: a third for each.
City::Prices forStars(City::Prices prices, int32_t stars);

// --- How the modes begin. They answer with whom one fights.
Json enterArena(City& city, const std::string& against);
Json enterDrill(City& city, const std::string& against);
Json enterDuel(City& city, const std::string& against);
Json enterExpedition(City& city, const std::string& against);
Json enterCamp(City& city, const std::string& against);
void findThings(City& city);  // for the day
void forgetDuels(City& city);

}  // namespace Ostra
