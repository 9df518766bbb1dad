#include "Replays.h"

namespace Ostra {

int64_t Replays::begin(int64_t attacker, const JsonObject& match) {
  std::vector<int64_t> unfinished;
  for (Store::Query raids(store_, "SELECT id FROM raids WHERE attacker = ? AND isOver = 0", attacker); raids.next();)
    unfinished.push_back(raids.number(0));
  for (const int64_t raid : unfinished) forget(raid);
  Store::Query made(
      store_, "INSERT INTO raids (attacker, isOver, match) VALUES (?, 0, ?) RETURNING id", attacker, writeJson(match));
  made.next();
  return made.number(0);
}

void Replays::add(int64_t raid, Phase phase, const std::vector<std::string>& texts) {
  constexpr int64_t kMost = 5000, kLongest = 4 << 20;  // texts, bytes; no raid needs as many
  Store::Query held(store_, "SELECT count(*), total(length(text)) FROM texts WHERE raid = ?", raid);
  held.next();
  int64_t count = held.number(0), length = held.number(1);
  for (const std::string& text : texts) {
    length += static_cast<int64_t>(text.size());
    if (++count > kMost || length > kLongest) return;
    store_.run("INSERT INTO texts VALUES (?, ?, ?)", raid, int64_t{phase}, text);
  }
}

void Replays::forget(int64_t raid) {
  store_.run("DELETE FROM raids WHERE id = ?", raid);
  store_.run("DELETE FROM texts WHERE raid = ?", raid);
}

Json Replays::find(int64_t raid) const {
  Store::Query kept(store_, "SELECT match FROM raids WHERE id = ? AND isOver = 1", raid);
  if (!kept.next()) return nullptr;
  JsonArray phases[2];
  for (Store::Query texts(store_, "SELECT phase, text FROM texts WHERE raid = ? ORDER BY rowid", raid); texts.next();)
    phases[texts.number(0)].push_back(Json(texts.text(1)));
  JsonObject match = parseJson(kept.text(0), "a kept match").as_object();
  const std::string city = writeJson(match["oppCity"]);
  match.erase("oppCity");
  return {{"exInfo", writeJson(match)}, {"cityInfo", city}, {"gate", phases[kGate]}, {"city", phases[kCity]}};
}

}  // namespace Ostra
