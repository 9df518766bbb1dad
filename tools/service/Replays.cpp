#include "Replays.h"

#include "Keys.h"

namespace Ostra {

int64_t Replays::begin(int64_t attacker, const JsonObject& match) {
  std::vector<int64_t> unfinished;
  for (ServiceDatabase::Query raids(database_, "SELECT id FROM raids WHERE attacker = ? AND isOver = 0", attacker);
      raids.next();)
    unfinished.push_back(raids.number(0));
  for (const int64_t raid : unfinished) forget(raid);
  ServiceDatabase::Query made(database_, "INSERT INTO raids (attacker, isOver, match) VALUES (?, 0, ?) RETURNING id",
      attacker, writeJson(match));
  made.next();
  return made.number(0);
}

void Replays::add(int64_t raid, Phase phase, const std::vector<std::string>& texts) {
  // The log of a raid consists of texts. These are the maximum number of texts for one raid, and their maximum size in
  // bytes. Real raids need less.
  constexpr int64_t kMost = 5000, kLongest = 4 << 20;
  ServiceDatabase::Query held(
      database_, "SELECT count(*), total(length(CAST(text AS BLOB))) FROM texts WHERE raid = ?", raid);
  held.next();
  int64_t count = held.number(0), length = held.number(1);
  for (const std::string& text : texts) {
    length += static_cast<int64_t>(text.size());
    if (++count > kMost || length > kLongest) return;
    database_.run("INSERT INTO texts VALUES (?, ?, ?)", raid, int64_t{phase}, text);
  }
}

void Replays::forget(int64_t raid) {
  database_.run("DELETE FROM raids WHERE id = ?", raid);
  database_.run("DELETE FROM texts WHERE raid = ?", raid);
}

Json Replays::find(int64_t raid) const {
  ServiceDatabase::Query stored(database_, "SELECT match FROM raids WHERE id = ? AND isOver = 1", raid);
  if (!stored.next()) return nullptr;
  JsonArray phases[2];
  for (ServiceDatabase::Query texts(database_, "SELECT phase, text FROM texts WHERE raid = ? ORDER BY rowid", raid);
      texts.next();)
    phases[texts.number(0)].push_back(Json(texts.text(1)));
  JsonObject match = parseJson(stored.text(0), "a stored match").as_object();
  const std::string city = writeJson(match[key::kOpponentsCity]);
  match.erase(key::kOpponentsCity);
  return {{"exInfo", writeJson(match)}, {"cityInfo", city}, {"gate", phases[kGate]}, {"city", phases[kCity]}};
}

}  // namespace Ostra
