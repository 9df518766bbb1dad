#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "GameTables.h"
#include "StoredCity.h"
#include "rules/Production.h"
#include "rules/Requirements.h"
#include "rules/UpgradeTerms.h"
#include "values/Error.h"
#include "values/Json.h"
#include "world/FrameClock.h"
#include "world/Random.h"

namespace Ostra {

class Cities;
struct buildingsTableItem;
struct townhall_levelsTableItem;

// Thrown for requests that aren't allowed. Usually an honest client can't have sent them. After a refused game message,
// the client returns to the login, except after a refused revenge: see RevengeRefusal. A refused web request gets the
// HTTP status 404.
struct Refusal : Error {
  using Error::Error;
  static constexpr int32_t kUnexpected = -1;  // the player must log in again
  int32_t status = kUnexpected;               // error code of the reply
};

// Returns the entry with this id, such as a hero or a building. Throws a Refusal if there is none; `what` names the
// type of entry in its text.
inline JsonObject& findIn(JsonArray& things, int64_t id, std::string_view what) {
  for (Json& each : things)
    if (hasId(each, id)) return each.as_object();
  throw Refusal("The player has no {} {}", what, id);
}

// A player's city during one request, with the functions that many requests need. After a Refusal, discard the object:
// it may be half changed.
class City {
public:
  struct Request {
    std::string_view message;  // type of the request, such as "C2S_Building_Move"
    int64_t building = 0;      // id of a building, decoration or obstacle, from the request's header; 0: none
    WallTime time;             // when the client sent the request
    std::string player;        // the player's name; empty: unchanged
    std::vector<std::string> parameters;
    std::string head;            // the avatar that the player chose together with the name
    bool isUnderReview = false;  // true: the service tells clients to run the edition for reviewers of app stores
  };

  City(Cities& cities, const GameTables& tables, StoredCity& stored, const Request& request, int64_t id = 0)
      : cities(cities),
        tables(tables),
        stored(stored),
        id(id),
        now(std::max(request.time, stored.serverOnly.time)),
        request_(request) {}
  // Returns a City object for another player, such as the defender in a raid.
  City otherCity(StoredCity& other, int64_t itsId) const { return City(cities, tables, other, request_, itsId); }

  Cities& cities;
  const GameTables& tables;
  // The stored data, in the format of the login's answer. But gold and food are totals here: only the answer
  // distributes them among the storage buildings.
  StoredCity& stored;
  const int64_t id;    // combines the ids of the player and the server: see PlayerId
  const WallTime now;  // time of the request; never earlier than that of the last request that changed the city

  // The player may act as soon as a countdown ends on the client. It may end there this much earlier than here: the
  // clocks differ a little, and the client starts a countdown before the service gets the request.
  static constexpr std::chrono::seconds kClientAhead{2};
  // Returns true if something that ends at `end` is over for the client. Don't use it to compute values that the client
  // computes, too, such as the output of a mine: both sides must use the exact time.
  bool isOver(WallTime end) const { return end <= now + kClientAhead; }

  const std::string& playerName() const { return request_.player; }
  const std::string& playerHead() const { return request_.head; }
  bool isUnderReview() const { return request_.isUnderReview; }

  static bool knows(std::string_view message);
  JsonArray answer();  // handles the request; returns all messages for the client, the reply last
  // Adds a message to the answer. In Cities::visit(), the message waits for the owner of the visited city instead. The
  // answers to a login and to a return to the city drop such messages: use tellAfterReturn().
  void tell(std::string_view message, Json data);
  // Answers a request that has no effect. Unlike a Refusal, that doesn't end the session.
  void decline(std::string_view message, std::string_view reason);
  // Stores a message for the player. The next answer includes it, except for answers to a login, a return to the city
  // and the log of a raid.
  void tellAfterReturn(std::string_view message, Json data);
  // Shows a text to all online players of the player's server. In the text, {0} stands for the player's name, and {1}
  // for `what`.
  void announce(std::string_view textId, const std::string& what);
  std::string text(std::string_view id) const;  // from the table Language

  JsonArray takeReplies() { return std::exchange(replies_, JsonArray()); }

  // --- Find buildings and decorations ("things") and heroes. Throws a Refusal if there is none.
  JsonArray& things() { return stored[field::kThings].as_array(); }
  JsonObject& thing(int64_t id) { return findIn(things(), id, "building"); }
  // Returns the building, decoration or obstacle that the request concerns.
  JsonObject& requestedBuilding() { return thing(request_.building); }
  JsonObject& building(std::string_view codename);  // the first building with this code name
  JsonArray& heroes() { return listIn(building("TrainHero"), key::kHeroes); }
  JsonObject& hero(int64_t id);

  const buildingsTableItem& row(std::string_view codename, int32_t level) const;
  const buildingsTableItem& rowOf(const JsonObject& building) const { return row(nameOf(building), levelOf(building)); }
  // Returns null if there is no such building or level.
  const buildingsTableItem* findRow(std::string_view codename, int32_t level) const {
    return findRow(tables, codename, level);
  }
  static const buildingsTableItem* findRow(const GameTables& tables, std::string_view codename, int32_t level);

  // --- Checks.
  int32_t level() const { return number(stored, field::kLevel); }
  int32_t hallLevel();                                 // 0: there is no town hall
  int32_t levelOfBuilding(std::string_view codename);  // the highest level; -1: there is no such building
  int32_t global(std::string_view name) const;         // a value of the table globals
  int32_t honour() { return number(groupIn(stored, field::kCounts), key::kHonour); }
  int32_t vipLevel() { return number(groupIn(stored, field::kVip), key::kVipLevel); }
  int32_t featLevel() { return number(groupIn(stored, field::kWho), key::kRank); }
  Json title();              // the title that the player has chosen, else the title of the official rank
  std::string clan() const;  // name of the clan; empty: the player has no clan
  const townhall_levelsTableItem* hallRow();  // limits that depend on the town hall; null: there is none
  rules::PlayerProgress playerProgress();
  template <class Row>
  bool meets(const Row& row) {  // the player meets the requirements of this row
    return !rules::missingRequirements(row, playerProgress());
  }
  template <class Row>
  void require(const Row& row) {  // throws a Refusal if the player doesn't meet the requirements yet
    if (!meets(row)) throw Refusal("The requirements of {} aren't met", row.ListID.view());
  }
  bool hasFunction(std::string_view listId);      // the player has unlocked this row of the table Function_unlock
  void requireFunction(std::string_view listId);  // throws a Refusal if the player hasn't unlocked it yet
  // Returns the bonus from talents, active laws and artefacts on a value such as "APMax".
  rules::ResourceAmountModifier modifierOf(std::string_view action);
  // Pays for an upgrade of a hero, a soldier, a piece of equipment or an armour slot. `level` and `stars` are those
  // that it has before the upgrade. Throws a Refusal if the requirements aren't met yet.
  void payUpgrade(const rules::NextUpgrade& step, int32_t level, int32_t stars);
  // Decides at random whether an upgrade succeeds, with the chance of `step`. Returns true if it does.
  bool tryUpgrade(const rules::NextUpgrade& step);
  Random randomNumbers();  // random numbers that players can't predict

  // --- Pay and gain. Push messages tell the client.
  using Prices = std::vector<rules::Price>;
  // Returns `percent` % of the prices in a row of the table req.
  Prices prices(std::string_view reqListID, int32_t percent = 100) const;
  void pay(const Prices& prices);  // throws a Refusal if the player has too little
  void pay(std::string_view reqListID) { pay(prices(reqListID)); }
  void payGems(int32_t gems) { pay({{"Gem", "Gem", gems}}); }
  // Gives goods to the player. Gold and food are lost if their storage is already full. Returns what the player has
  // really got, in the format of replies.
  JsonArray gain(const Prices& gains) { return add(gains, false); }
  JsonArray gain(std::string_view reqListID) { return gain(prices(reqListID)); }
  // Does the same with the prize of a battle. But the returned list also has the lost gold and food, because the result
  // screen tells the player about them.
  JsonArray gainPrize(const Prices& prize) { return add(prize, true); }
  // Returns what a raid has taken from the player in the last minutes. The player can still use it, because an open
  // screen may offer something for it.
  RaidLoss& recentLoss();
  int32_t capacity(std::string_view resource);  // of the storage buildings for gold or food; no limit for others
  // Throws a Refusal if the player has no room for these heroes, soldiers, equipment and armour. Don't call it for
  // rewards: they are always given.
  void requireRoom(const Prices& gains);
  static JsonArray listed(const Prices& prices);  // returns the prices in the format of messages
  // Refunds a payment, and removes the experience that the player got for it. `level` is the player's level before the
  // payment.
  void refund(const Prices& paid, int32_t level);
  // Tells the client to remove a hero, a soldier or a piece of armour.
  void tellRemoval(const char* catalog, const std::string& codeName, int64_t id);
  void refillPoints();  // adds the points, such as "Pnt_AP", that have refilled over time

private:
  JsonArray add(const Prices& gains, bool listsLost);
  Json addInstance(const rules::Price& gain);  // adds a hero, a soldier or another entry with an id of its own
  void change(const rules::Price& thing, int32_t sign);
  bool isFull(std::string_view resource);  // the city can't store more gold or food; always false for other things
  Json& counterOf(const rules::Price& thing);
  void addExperience(int32_t points);
  void changePoints(const rules::Price& points, int32_t sign);

  const Request& request_;
  JsonArray replies_;
};

}  // namespace Ostra
