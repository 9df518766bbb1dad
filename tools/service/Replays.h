#pragma once

#include "Store.h"

namespace Ostra {

// What the client told of raids on players, so that these can watch them.
class Replays {
public:
  enum Phase { kGate, kCity };

  explicit Replays(Store& store) : store_(store) {}

  // Who attacks with whom, and which city: the match. What he left unfinished is forgotten.
  int64_t begin(int64_t attacker, const JsonObject& match);
  void add(int64_t raid, Phase phase, const std::vector<std::string>& texts);
  void finish(int64_t raid) { store_.run("UPDATE raids SET isOver = 1 WHERE id = ?", raid); }
  void forget(int64_t raid);
  Json find(int64_t raid) const;  // null: there is none

private:
  Store& store_;
};

}  // namespace Ostra
