#pragma once

#include <functional>

#include "BotPlayers.h"
#include "City.h"
#include "Ladder.h"
#include "Orders.h"
#include "PlayerId.h"
#include "Ranks.h"
#include "Replays.h"
#include "Store.h"

namespace Ostra {

struct BotRaid;

struct Announcement {  // for the news banner of all players who are online on a server
  int64_t server;
  std::string text;
};

// The cities of all players, one row each. What is answered is written before.
class Cities {
public:
  using Player = PlayerId;

  Cities(const GameTables& tables, Json newCity, Store& store);

  // Throws a Refusal, and keeps the city as it was, for what no honest client asks.
  JsonArray answer(const Player& player, const City::Request& request);
  JsonArray takeNews(const Player& player);  // what happened to him meanwhile
  void keepNews(int64_t id, const Json& message);
  void forgetCostsAndGains(int64_t id);  // of these news

  bool has(const Player& player) const;
  JsonObject get(const Player& player) const;  // a new player's when there is none
  void set(const Player& player, const KeptCity& city) { set(player, city, city.text()); }
  // Lays this over the player's city, and over things in it that have the same number. Others come to what stands
  // there, and get a number if they have none.
  void change(const Player& player, const JsonObject& more);

  // --- Neighbours, by their long ids: players and bots.

  // Whom one may meet: players first. Their hall is at most a level higher or lower, no shield protects them, and one
  // hasn't met them. With a direction they are a section of honour above or below. 0: nobody.
  int64_t neighbourOf(City& city, const std::vector<int64_t>& met, int32_t direction);
  KeptCity neighbour(int64_t id) const;  // his city
  // Calls `work` with the city of another player. Its changes are stored, and the owner is notified. Those of bots are
  // dropped.
  void visit(City& visitor, int64_t id, const std::function<void(City&)>& work);

  Ladder ladder(int64_t player, int64_t number) const {  // of his server
    return Ladder(store_, (PlayerId::of(player).server - 1) * PlayerId::kServers + number);
  }
  const GameTables& tables() const { return tables_; }
  std::vector<Announcement> announcements;             // of the present request
  std::function<void(const BotRaid&)> fightMeanwhile;  // starts a bot's raid on an absent player; empty: there are none
  Ranks ranks;
  Replays replays;
  Orders orders;

private:
  struct Section {  // of honour
    int64_t from, to;
  };
  void set(const Player& player, const KeptCity& city, std::string_view text);
  std::string textOf(const Player& player) const;  // his city, as it is kept
  Section sectionBeside(int32_t honour, int32_t direction) const;
  std::vector<int64_t> playersNear(City& city, const Section& section) const;

  const GameTables& tables_;
  const Json newCity_;
  const BotPlayers botPlayers_;
  Store& store_;
};

}  // namespace Ostra
