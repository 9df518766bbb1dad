#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "GameTables.h"
#include "KeptCity.h"
#include "rules/Production.h"
#include "rules/Requirements.h"
#include "rules/Step.h"
#include "values/Error.h"
#include "values/Json.h"
#include "world/Clock.h"
#include "world/Random.h"

namespace Ostra {

class Cities;
struct buildingsTableItem;
struct townhall_levelsTableItem;

// What no honest client asks. It leads back to the login, which shows the city as it is.
struct Refusal : Error {
  using Error::Error;
  int32_t status = -1;  // what the reply's error says
};

// The one of that number.
inline JsonObject& findIn(JsonArray& things, int64_t id, std::string_view what) {
  for (Json& each : things)
    if (hasId(each, id)) return each.as_object();
  throw Refusal("The player has no {} {}", what, id);
}

// One player's city during one request: it finds, checks, pays, gives and answers. What each request does stands in
// requests/. After a Refusal it is to be thrown away.
class City {
public:
  struct Request {
    std::string_view message;
    int64_t building = 0;  // whom the request concerns; 0: a new one, or one that the parameters name
    WallTime time;         // by which the client reckoned
    std::string player;    // his name; empty: as it was
    std::vector<std::string> parameters;
    std::string head;  // the one that he chose with his name
    bool isUnderReview = false;  // the client is told that it runs for reviewers
  };

  City(Cities& cities, const GameTables& tables, KeptCity& kept, const Request& request, int64_t id = 0)
      : cities(cities),
        tables(tables),
        kept(kept),
        id(id),
        now(std::max(request.time, kept.serverOnly.time)),
        request_(request) {}
  City beside(KeptCity& other, int64_t itsId) const { return City(cities, tables, other, request_, itsId); }

  Cities& cities;
  const GameTables& tables;
  KeptCity& kept;    // as the login tells it, but gold and food are numbers here, and lie in stores only in the answer
  const int64_t id;  // by which others know the player
  const WallTime now;  // of the request. It is never earlier than that of the player's last one

  const std::string& playerName() const { return request_.player; }
  const std::string& playerHead() const { return request_.head; }
  bool isUnderReview() const { return request_.isUnderReview; }

  static bool knows(std::string_view message);
  JsonArray answer();  // what is sent back: what was paid and gained, and the reply last
  void tell(std::string_view message, Json data);
  void tellAtHome(std::string_view message, Json data);  // with the first answer there
  // Shows a text to all players who are online on the player's server. {0} in it is the player's name, {1} is `what`.
  void announce(std::string_view textId, const std::string& what);
  std::string text(std::string_view id) const;  // of the table Language

  JsonArray takeReplies() { return std::exchange(replies_, JsonArray()); }

  // --- Finds. What isn't there is refused.
  JsonArray& things() { return kept[field::kThings].as_array(); }
  JsonObject& thing(int64_t id) { return findIn(things(), id, "building"); }
  JsonObject& own() { return thing(request_.building); }  // whom the request concerns
  JsonObject& building(std::string_view codename);        // the first of its kind
  JsonArray& heroes() { return listIn(building("TrainHero"), "heros"); }
  JsonObject& hero(int64_t id);

  const buildingsTableItem& row(std::string_view codename, int32_t level) const;
  const buildingsTableItem& rowOf(const JsonObject& building) const { return row(nameOf(building), levelOf(building)); }
  const buildingsTableItem* findRow(std::string_view codename, int32_t level) const;  // none: it is no building

  // --- Checks.
  int32_t level() const { return number(kept, field::kLevel); }
  int32_t hallLevel();                                 // 0: there is none
  int32_t levelOfBuilding(std::string_view codename);  // the highest of its kind; -1: there is none
  int32_t global(std::string_view name) const;  // a number of the table globals
  int32_t honour() { return number(groupIn(kept, field::kCounts), "Honor"); }
  int32_t vipLevel() { return number(groupIn(kept, field::kVip), "vipLevel"); }
  int32_t featLevel() { return number(groupIn(kept, field::kWho), "featLevel"); }
  Json title();                               // that he chose, else that of his rank
  std::string clan() const;                   // its name; none while he has no clan
  const townhall_levelsTableItem* hallRow();  // what the town hall allows; none without one
  rules::PlayerProgress playerProgress();
  template <class Row>
  void require(const Row& row) {  // refuses what the player hasn't come far enough for
    if (rules::missingRequirements(row, playerProgress())) throw Refusal("{} isn't open yet", row.ListID.view());
  }
  void requireFunction(std::string_view listId);        // the same for a row of the table Function_unlock
  rules::Modifier modifierOf(std::string_view action);  // by the player's talents, and the laws that run
  // Refuses a step that isn't open to what has this level and these stars, and pays.
  void takeStep(const rules::NextUpgrade& step, int32_t level, int32_t stars);
  bool tryIt(const rules::NextUpgrade& step);  // whether it works
  Random chance();                             // players can't predict it

  // --- Pays and gives. The client hears of it in pushes.
  using Prices = std::vector<rules::Price>;
  Prices prices(std::string_view reqListID, int32_t percent = 100) const;  // of a row of the table req
  void pay(const Prices& prices);                                          // refuses what the player doesn't have
  void pay(std::string_view reqListID) { pay(prices(reqListID)); }
  void payGems(int32_t gems) { pay({{"Gem", "Gem", gems}}); }
  JsonArray gain(const Prices& gains);  // answers with what came, as replies list it
  JsonArray gain(std::string_view reqListID) { return gain(prices(reqListID)); }
  // Refuses things that the player has no room for. Rewards needn't be checked: they are always given.
  void needRoomFor(const Prices& gains);
  static JsonArray listed(const Prices& prices);
  void giveBack(const Prices& paid, int32_t level);  // as if he hadn't paid; he was of that level
  void tellLoss(const char* catalog, const std::string& codeName, int64_t id);
  void refillPoints();

private:
  Json addInstance(const rules::Price& gain);  // a hero, a soldier or a piece of equipment: it gets an id
  void change(const rules::Price& thing, int32_t sign);
  Json& counterOf(const rules::Price& thing);
  int32_t capacity(std::string_view resource);
  void addExperience(int32_t points);
  void changePoints(const rules::Price& points, int32_t sign);

  const Request& request_;
  JsonArray replies_;
};

}  // namespace Ostra
