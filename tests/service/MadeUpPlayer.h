#pragma once

#include "rules/Days.h"
#include "service/Cities.h"

namespace Ostra {

// Somebody who asks the service for all that it offers, as soon as he can pay it, and wins against whoever isn't
// stronger than his heroes. So he shows how far players get, and whether they always find something to do.
class MadeUpPlayer {
public:
  MadeUpPlayer(const GameTables& tables, const Json& newCity);

  void day(int visits, int battles);  // so many at each visit

  struct Standing {
    int hall = 0, level = 0, heroes = 0, stage = 0;  // heroes: the level of the sixth best
    friend bool operator==(const Standing&, const Standing&) = default;
  };
  Standing standing();

  struct Deeds {
    int built = 0, raised = 0, won = 0;
  } today;

private:
  template <class Request>
  bool send(const Request& request, int64_t id = 0);
  bool ask(std::string_view message, std::vector<std::string> parameters, int64_t id = 0);

  void visit(std::chrono::minutes length, int battles);
  std::vector<int64_t> idsOf(const char* task);  // of buildings that have it
  void finishWork();
  void collect();
  void build();
  void placeNewBuildings();
  void growStronger();
  void study();
  bool trainOne();
  void fight();

  JsonArray& things() { return city_["instances"].as_array(); }
  JsonObject* find(std::string_view building);  // none: it isn't there
  const JsonArray& heroes() { return (*find("TrainHero"))["heros"].as_array(); }
  std::vector<int> heroLevels();  // the best first
  const buildingsTableItem* rowOf(std::string_view name, int level) const;
  bool isOpen(const buildingsTableItem& row);
  bool canPay(std::string_view prices);

  const GameTables& tables_;
  Store store_{{}};
  Cities cities_;
  JsonObject city_;
  WallTime now_ = rules::beginningOfWeek(rules::weekOf(std::chrono::sys_days{std::chrono::year{2026} / 3 / 18}));
  bool isNew_ = true;
  size_t stage_ = 0;  // how many he has passed
};

}  // namespace Ostra
