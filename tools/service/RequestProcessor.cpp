#include "RequestProcessor.h"

#include <algorithm>
#include <fstream>

#include "Password.h"
#include "RequestParser.h"
#include "WebHandlers.h"
#include "world/Files.h"

namespace Ostra {

namespace fs = std::filesystem;

constexpr std::string_view kLogin = "1";
constexpr int32_t kFirstServer = 1;
// Result of the version check that makes clients run the edition for reviewers of app stores.
constexpr int32_t kUnderReview = 2;

RequestProcessor::RequestProcessor(const LocalService::Options& options) : options_(options) {
  answers.clock = options.clock;
  if (!options.answers.empty()) answers.read(options.answers);
  readAccounts();
}

// --- Stored accounts.

void RequestProcessor::readAccounts() {
  const fs::path& memory = options_.memory;
  if (memory.empty()) return void(database_.emplace(fs::path()));
  fs::create_directories(fs::absolute(memory).parent_path());
  const std::string lock = memory.string() + ".lock";
  std::ofstream(lock, std::ios::app).close();
  lock_ = boost::interprocess::file_lock(lock.c_str());
  if (!lock_.try_lock())  // two services would overwrite each other's changes
    throw Error("{} is in use. Close the game in the other window first.", memory.string());
  database_.emplace(memory.string() + ".cities");
  ServiceDatabase::Query rows(*database_, "SELECT kind, name, value FROM remembered");
  while (rows.next()) {
    const std::string kind(rows.text(0)), name(rows.text(1));
    try {
      Json value = parseJson(rows.text(2), kind);
      if (name.empty())
        answers.state[kind] = std::move(value);
      else
        groupIn(answers.state, JsonKey(kind))[name] = std::move(value);
    } catch (const std::exception& error) {  // a single damaged value must not stop the service
      sayError("The stored value {} of {} can't be read: {}", kind, name, error.what());
    }
  }
  if (answers.state.empty() && fs::exists(memory)) readOldAccounts(memory);
}

// Older versions stored everything in one JSON file, including plain passwords.
void RequestProcessor::readOldAccounts(const fs::path& file) {
  try {
    const Json old = parseJson(readFile(file).value(), file.string());
    for (const auto& [kind, value] : old.as_object()) {
      if (!value.is_object()) answers.changes.push_back({kind, ""});
      answers.state[kind] = value;
      if (value.is_object())
        for (const auto& each : value.get_object()) answers.changes.push_back({kind, each.key()});
    }
    for (auto& each : groupIn(answers.state, key::kPasswords))
      if (!isPasswordHash(jsonText(each.value()))) each.value() = hashPassword(jsonText(each.value()));
    ServiceDatabase::Transaction transaction(*database_);
    saveChanges();
    transaction.commit();
    fs::remove(file);
  } catch (const std::exception& error) {
    sayError("The accounts of {} can't be read: {}", file.string(), error.what());
    answers.changes.clear();
  }
}

void RequestProcessor::saveChanges() {
  for (const PredefinedRequestAnswers::StateChange& change : answers.changes)
    if (const Json* const value = answers.remembered(change.kind, change.name))
      database_->run("INSERT OR REPLACE INTO remembered VALUES (?, ?, ?)", change.kind, change.name, writeJson(*value));
    else
      database_->run("DELETE FROM remembered WHERE kind = ? AND name = ?", change.kind, change.name);
}

// --- Requests.

PredefinedRequestAnswers::Answer RequestProcessor::answer(const JsonObject& request, PlayerConnection* connection) {
  const Json* const message = request.if_contains(key::kMessage);
  const std::string name = jsonText(message ? *message : request.at(key::kPath));
  try {
    ServiceDatabase::Transaction transaction(*database_);
    PredefinedRequestAnswers::Answer found =
        answers.answer(request, [&] { return connection ? askCity(*connection, request) : askWebHandler(request); });
    if (connection && found.found) addWaitingMessages(*connection, name, found.content);
    saveChanges();
    transaction.commit();
    if (message && !found.found)
      sayError("{}: no answer row fits, and the city has no answer", name);
    else if (found.toProve.empty())
      say("{}{}", name, found.found ? "" : ": no answer row fits");
    return found;
  } catch (const Refusal& refusal) {
    if (message && refusal.status == Refusal::kUnexpected)
      sayError("{} is refused: {}", name, refusal.what());
    else
      say("{} is refused: {}", name, refusal.what());
    undoChanges();
    // A refused game message gets an error code, a refused web request the HTTP status 404.
    return {.found = true, .fault = {.status = message ? refusal.status : 404}};
  } catch (const std::exception& error) {
    sayError("The request {} failed: {}", name, error.what());
    undoChanges();
    return {.fault = {.status = 500}};
  }
}

void RequestProcessor::undoChanges() {
  answers.undoChanges();
  takeAnnouncements();
}

std::vector<Announcement> RequestProcessor::takeAnnouncements() {
  return cities_ ? std::exchange(cities_->announcements, {}) : std::vector<Announcement>();
}

// Puts the messages that are stored for the player in front of the answer. They wait while the client logs in, returns
// to the city or reports a raid, because then it doesn't show the city yet.
void RequestProcessor::addWaitingMessages(const PlayerConnection& connection, std::string_view message, Json& answer) {
  static constexpr std::string_view kElsewhere[] = {kLogin, "C2S_Return_Home", "C2S_Battle_Log"};
  if (!connection.player || std::ranges::count(kElsewhere, message) > 0) return;
  JsonArray all = cities().takeMessages(*connection.player);
  if (all.empty()) return;
  if (const JsonArray* const more = answer.if_array())
    all.insert(all.end(), more->begin(), more->end());
  else
    all.push_back(answer);
  answer = std::move(all);
}

// Returns the time at which the client sent a request. It is at most kLongestDelay ago: otherwise a client could begin
// something in the past that is finished at once. After a long silence, a connection can deliver several requests that
// are older. They all become later by the same duration, so that a battle keeps its length.
WallTime RequestProcessor::timeOf(PlayerConnection& connection, int64_t claimed) const {
  const WallTime now = answers.now(), sent = fromMs(std::clamp<int64_t>(claimed, 0, toMs(now)));
  if (sent >= connection.silentUntil) connection.postponed = {};
  if (const auto excess = now - kLongestDelay - sent; excess > connection.postponed) {
    connection.postponed = excess;
    connection.silentUntil = now;
  }
  return std::min(sent + connection.postponed, now);
}

std::optional<Json> RequestProcessor::askCity(PlayerConnection& connection, const JsonObject& parsed) {
  const std::string message = textIn(parsed, key::kMessage);
  if (options_.answers.empty() || !City::knows(message)) return {};
  const Cities::Player player{parsed.at(key::kUser).to_number<int64_t>(), parsed.at(key::kServer).to_number<int64_t>()};
  if (message == kLogin)
    logIn(connection, player);
  else if (connection.player != player)
    throw Refusal("This connection isn't logged in as player {}", player.user);

  const WallTime now = answers.now();
  City::Request request{.message = message,
      .building = parsed.at(key::kBuilding).to_number<int64_t>(),
      .time = message == kLogin ? now : timeOf(connection, parsed.at(key::kTime).to_number<int64_t>()),
      .player = jsonText(answers.get(fmt::format("roles.{}.{}.userName", player.user, player.server)))};
  request.head = jsonText(answers.get(fmt::format("heads.{}.{}", player.user, player.server)));
  request.isUnderReview = answers.always("audit") == kUnderReview;
  for (int i = 0; const Json* parameter = parsed.if_contains(fmt::format("param{}", i)); ++i)
    request.parameters.push_back(jsonText(*parameter));
  JsonArray replies = cities().answer(player, request);
  return replies.size() == 1 ? std::move(replies[0]) : Json(std::move(replies));
}

std::optional<Json> RequestProcessor::askWebHandler(const JsonObject& request) {
  const Json* const path = request.if_contains(key::kPath);
  const WebHandlers::Handler* const call = path ? WebHandlers::find(jsonText(*path)) : nullptr;
  if (!call || options_.answers.empty()) return {};
  return call->answer({cities(), request, answers.now()});
}

// Logs a player in. Before that, the client must have asked for the game server's address, with the account's secret
// check id. Each such request allows one login within a minute. Several requests can be pending: if the player taps
// twice, the client asks twice and opens two connections.
void RequestProcessor::logIn(PlayerConnection& connection, const Cities::Player& player) {
  constexpr auto kSoon = std::chrono::minutes(1);
  const std::string id = std::to_string(player.longId());
  const Json expected = answers.get("expected." + id);
  JsonObject left;
  if (const JsonObject* const all = expected.if_object())
    for (const auto& each : *all)
      if (answers.now() - fromMs(each.value()) <= kSoon) left[each.key()] = each.value();
  if (left.empty()) throw Refusal("Player {} didn't ask for the game server's address within the last minute", id);
  left.erase(left.begin());
  answers.remember({"expected", id}, left.empty() ? Json() : Json(left));
  if (answers.get("founded." + id).is_null())
    answers.remember({"founded", id}, true);
  else if (!cities().has(player))
    throw Error("The city of player {} is missing in the database", id);
  connection.player = player;
}

// --- Cities.

Cities& RequestProcessor::cities() {
  if (!cities_) {
    static const GameTables tables(options_.answers.parent_path());  // static: reading the tables is slow
    const fs::path newCity = options_.answers / "cities" / "new.json";
    cities_.emplace(tables, parseJson(readFile(newCity).value_or(""), newCity.string()), *database_);
    cities_->simulateRaid = simulateRaid;
  }
  return *cities_;
}

void RequestProcessor::endRaid(BotRaid raid, const JsonArray& log) {
  ServiceDatabase::Transaction transaction(*database_);
  Ostra::endRaid(cities(), std::move(raid), log, answers.now());
  transaction.commit();
}

void RequestProcessor::setUp(std::string_view account, const JsonObject& city) {
  constexpr int64_t kFirst = 9000;
  const int64_t id = kFirst + static_cast<int64_t>(groupIn(answers.state, key::kAccounts).size());
  const std::string check = fmt::format("check{}", id);
  ServiceDatabase::Transaction transaction(*database_);
  answers.changes.clear();
  if (!groupIn(answers.state, key::kAccounts).contains(account)) {
    answers.remember({"accounts", std::string(account)}, JsonObject{{"id", id}, {"check", check}});
    answers.remember({"checks", check}, id);
    answers.remember({"chosen", std::to_string(id)}, kFirstServer);
    const JsonObject role = {{"serverId", kFirstServer}, {"userName", account}};
    answers.remember({"roles", std::to_string(id)}, JsonObject{{std::to_string(kFirstServer), role}});
  }
  cities().change(playerOf(account), city);
  saveChanges();
  transaction.commit();
}

Cities::Player RequestProcessor::playerOf(std::string_view account) const {
  return {answers.get(fmt::format("accounts.{}.id", account)).to_number<int64_t>(), kFirstServer};
}

}  // namespace Ostra
