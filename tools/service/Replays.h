#pragma once

#include "ServiceDatabase.h"

namespace Ostra {

// The logs of raids on players. With them the defenders can watch the raids.
class Replays {
public:
  enum Phase { kGate, kCity };

  explicit Replays(ServiceDatabase& database) : database_(database) {}

  // Begins the recording of a raid for a replay, and returns its id. `match` has the data of both sides. Deletes an
  // unfinished recording of the same attacker.
  int64_t begin(int64_t attacker, const JsonObject& match);
  void add(int64_t raid, Phase phase, const std::vector<std::string>& texts);
  void finish(int64_t raid) { database_.run("UPDATE raids SET isOver = 1 WHERE id = ?", raid); }
  void forget(int64_t raid);
  Json find(int64_t raid) const;  // null: there is no finished raid with this id

private:
  ServiceDatabase& database_;
};

}  // namespace Ostra
