#pragma once

#include <chrono>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "pack/WinningLevels.h"
#include "rules/Days.h"
#include "service/Cities.h"

namespace Ostra {

// A player who improves the city and its heroes as soon as they can pay for it. They save for the next town hall, lead
// as many heroes as possible, and fight where their heroes are strong enough. This shows how far players get, where
// they are held up, and whether they always find something to do.
class SimulatedPlayer {
public:
  struct Habits {
    int visits = 4;        // number of visits to the game per day: 1 or 4
    bool isRaider = true;  // true: also raids cities, as long as raids are free
  };
  SimulatedPlayer(const GameTables& tables, const Json& newCity, const WinningLevels& strengths, const Habits& habits);

  void day();  // simulates one day: all visits to the game

  struct Progress {
    // Level of the town hall, level of the player, average level of the best heroes that fit into the lineup, and
    // number of completed stages.
    int hall = 0, level = 0, heroes = 0, stage = 0;
    friend bool operator==(const Progress&, const Progress&) = default;
  };
  Progress progress();
  int maxHeroes();
  int held(const char* resource) { return number(city_, JsonKey(resource)); }  // resource: "gold" or "food"
  int openUpgrades() { return static_cast<int>(possibleUpgrades().size()); }  // number of possible upgrades

  struct DayStats {
    int built = 0, upgraded = 0, won = 0, raids = 0;  // buildings built and upgraded, stages won, raids
    int lackedGold = 0, lackedFood = 0;               // how often there was too little gold or food for an upgrade
  } today;

  // Times since the player's first login. `halls`: when the upgrade to each level of the town hall began; `stages`:
  // when the player first won at each stage.
  std::map<int, std::chrono::minutes> halls, stages;
  std::chrono::minutes waited{0};  // time without anything to do in the player's first hour

private:
  template <class Request>
  bool send(const Request& request, int64_t id = 0);
  bool ask(std::string_view message, std::vector<std::string> parameters, int64_t id = 0);

  void visit(std::chrono::minutes length);
  std::vector<int64_t> idsOf(const char* task);  // returns the ids of the buildings that have this task
  void finishWork();
  void collect();
  struct PossibleUpgrade {
    int64_t place, cost, id;
    const buildingsTableItem* row;
  };
  std::vector<PossibleUpgrade> possibleUpgrades();  // possible upgrades, the most important first
  void build();
  void placeNewBuildings();
  void growStronger();
  void study();
  bool trainOne();
  std::optional<WinningLevels::LevelAndLootPercent> strongEnoughFor(const std::string& where);
  bool playNextStage();  // false: no stage can be played now
  bool raid();

  JsonArray& things() { return city_[field::kThings].as_array(); }
  JsonObject* find(std::string_view building);  // null if the player doesn't have it
  const JsonArray& heroes() { return (*find("TrainHero"))[key::kHeroes].as_array(); }
  std::vector<int> heroLevels();  // in descending order
  const buildingsTableItem* rowOf(std::string_view name, int level) const;
  bool isOpen(const buildingsTableItem& row);
  bool canPay(std::string_view prices);

  std::chrono::minutes timePlayed() const { return std::chrono::duration_cast<std::chrono::minutes>(now_ - begun_); }

  const GameTables& tables_;
  ServiceDatabase database_{{}};
  Cities cities_;
  JsonObject city_;
  WallTime now_ = rules::beginningOfWeek(rules::weekOf(std::chrono::sys_days{std::chrono::year{2026} / 3 / 18}));
  const WallTime begun_;
  const WinningLevels& strengths_;
  const Habits habits_;
  bool isSaving_ = false;  // true: saves for the next town hall
  int stage_ = 0;          // number of completed stages
  // Where to search for free space for a new building: the distance from the middle of the city, by type of building.
  std::map<std::string, int> searchRadius_;
};

}  // namespace Ostra
