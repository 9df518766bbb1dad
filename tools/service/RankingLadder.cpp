#include "RankingLadder.h"

#include <algorithm>

namespace Ostra {

int64_t RankingLadder::placeOf(int64_t player) {
  if (const int64_t held = find(player); held > 0) return held;
  ServiceDatabase::Query last(database_, "SELECT max(place) FROM ladders WHERE ladder = ?", number_);
  last.next();
  const int64_t end = std::max<int64_t>(last.number(0), BotPlayers::kCount) + 1;
  put(end, player);
  return end;
}

int64_t RankingLadder::find(int64_t player) const {
  if (BotPlayers::isBot(player)) return at(player - BotPlayers::kAbove) == player ? player - BotPlayers::kAbove : 0;
  ServiceDatabase::Query held(database_, "SELECT place FROM ladders WHERE ladder = ? AND player = ?", number_, player);
  return held.next() ? held.number(0) : 0;
}

int64_t RankingLadder::at(int64_t place) const {
  ServiceDatabase::Query held(database_, "SELECT player FROM ladders WHERE ladder = ? AND place = ?", number_, place);
  if (held.next()) return held.number(0);
  return place >= 1 && place <= BotPlayers::kCount ? BotPlayers::kAbove + place : 0;
}

void RankingLadder::climb(int64_t player, int64_t place) {
  const int64_t before = placeOf(player), other = at(place);
  if (place >= before) return;
  database_.run("DELETE FROM ladders WHERE ladder = ? AND place IN (?, ?)", number_, place, before);
  put(place, player);
  if (other != 0 && !BotPlayers::isBot(other)) put(before, other);
}

void RankingLadder::put(int64_t place, int64_t player) {
  database_.run("INSERT INTO ladders VALUES (?, ?, ?)", number_, place, player);
}

}  // namespace Ostra
