#pragma once

#include "City.h"
#include "Lords.h"
#include "Store.h"

namespace Ostra {

// The cities of all players, one row each. What is answered is written before.
class Cities {
public:
  struct Player {
    int64_t user = 0, server = 0;
    friend auto operator<=>(const Player&, const Player&) = default;
  };

  Cities(const GameTables& tables, Json newCity, Store& store);

  // Throws a Refusal, and keeps the city as it was, for what no honest client asks.
  JsonArray answer(const Player& player, const City::Request& request);

  bool has(const Player& player) const;
  JsonObject get(const Player& player) const;  // a new player's when there is none
  void set(const Player& player, const JsonObject& city);
  // Lays this over the player's city, and over things in it that have the same number. Others come to what stands
  // there, and get a number if they have none.
  void change(const Player& player, const JsonObject& more);

  // Whom a player may meet: of a hall that is at most a level higher or lower, and nobody whom he has met. 0: nobody.
  int64_t neighbourOf(City& city, const std::vector<int64_t>& met, int32_t direction);
  JsonObject neighbour(int64_t id) const { return lords_.city(id); }

private:
  const GameTables& tables_;
  const Json newCity_;
  const Lords lords_;
  Store& store_;
};

}  // namespace Ostra
