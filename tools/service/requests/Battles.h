#pragma once

#include "../City.h"
#include "rules/Loot.h"

// Rules for all battles except those of the reviewers' edition. A battle costs its price and, in some modes, one of the
// day's attempts. It has one result, and a player has only one battle at a time. If the player returns home soon after
// the start and without a result, price and attempt are refunded: see rules/Daily.h. If the player returns later, or
// from a raid, the battle is lost.
namespace Ostra {

constexpr int32_t kMostStars = 3;

using rules::Loot;

struct Battle {
  std::string_view mode;
  std::string_view target{};  // id of the stage or the opponent
  City::Prices price{};
  std::string_view tries{};  // name of the counter of today's attempts: see triesOf; empty: not counted
  int32_t triesADay = 0;     // maximum number of attempts per day; 0: no limit
  int32_t honour = 0;        // honour that the player loses at a defeat
  Loot loot{};               // the most gold and food that can be looted
  // True: the player can still try a surprise attack after beginBattle().
  bool canSurprise = false;
};
void beginBattle(City& city, const Battle& battle);
// Remembers that a stage has closed, because a new day or week has begun: see beginAtClosedStage().
void closeStage(City& city, std::string stage);
// Begins a battle at a stage that has closed. The player may have opened its battlefield before, and the device may
// have slept since then. It counts as one of last week's battles. Returns false if the stage wasn't open then, or was
// fought since.
bool beginAtClosedStage(City& city, const std::string& stage, const Battle& battle);
// Ends the battle and returns it. Throws a Refusal if there is no battle of this mode, or if the result isn't possible.
// The battle may have begun yesterday or last week. Then it gives the reward of that day, but today's progress must
// stay as it is: see isOfToday() and isOfThisWeek().
UnfinishedBattle endBattle(City& city, std::string_view mode, int32_t stars, const Loot& taken = {});
void leaveBattle(City& city);  // ends the current battle without a result, if there is one
UnfinishedBattle& unfinishedBattle(City& city);
bool isFighting(City& city, std::string_view mode);
bool isOfToday(const City& city, const UnfinishedBattle& battle);
bool isOfThisWeek(const City& city, const UnfinishedBattle& battle);

void endShield(City& city);  // ends the player's protection, because the player attacks another city

Json& triesOf(City& city, std::string_view what);  // number of today's attempts at `what`, such as "raid"
void beginBattlesOfDay(City& city);

// Returns the part of a prize for this number of stars: a third for each star.
City::Prices forStars(City::Prices prices, int32_t stars);
// Returns the gold and food that the player gets in addition to the loot, through talents and the artefact.
Loot lootBonus(City& city, const Loot& loot);

// --- Functions that begin a battle. They return the opponent's data; null: the client has it in its tables.
Json enterArena(City& city, const std::string& against);
Json enterDrill(City& city, const std::string& against);
Json enterDuel(City& city, const std::string& against);
Json enterExpedition(City& city, const std::string& against);
Json enterCamp(City& city, const std::string& against);

// --- Called each day.
void selectFoundLevels(City& city);  // selects today's found levels: the hardest ones for the player's level
void forgetDuels(City& city);

}  // namespace Ostra
