#pragma once

#include "../City.h"
#include "rules/Loot.h"

// Rules for all battles. A battle begins, which costs its price and a try, and ends with one result. A player has only
// one battle at a time. If the player returns home without a result soon after the beginning, price and try are
// refunded: see rules/Daily.h. Later, and in raids always, the battle is lost.
namespace Ostra {

constexpr int32_t kMostStars = 3;

using rules::Loot;

struct Battle {
  std::string_view mode;
  std::string_view target{};  // id of the stage or the opponent
  City::Prices price{};
  std::string_view tries{};  // name of the counter for tries: see triesOf; empty: not counted
  int32_t triesADay = 0;     // 0: no limit
  int32_t honour = 0;        // lost at a defeat
  Loot loot{};               // the most that can be looted
  bool canSurprise = false;  // the defender is a city, which can be surprised
};
void beginBattle(City& city, const Battle& battle);
// Ends the battle and returns its target. Throws a Refusal if the result isn't possible.
std::string endBattle(City& city, std::string_view mode, int32_t stars, const Loot& taken = {});
void leaveBattle(City& city);  // ends a battle without a result
OpenBattle& openBattle(City& city);
bool isFighting(City& city, std::string_view mode);

void endShield(City& city);  // attacking others ends the player's protection

Json& triesOf(City& city, std::string_view what);  // today's tries
void beginBattlesOfDay(City& city);

// Returns the part of a prize for this number of stars: a third for each.
City::Prices forStars(City::Prices prices, int32_t stars);

// --- Functions that begin a battle. They return the opponent.
Json enterArena(City& city, const std::string& against);
Json enterDrill(City& city, const std::string& against);
Json enterDuel(City& city, const std::string& against);
Json enterExpedition(City& city, const std::string& against);
Json enterCamp(City& city, const std::string& against);
void findThings(City& city);  // draws the finds of the day
void forgetDuels(City& city);

}  // namespace Ostra
