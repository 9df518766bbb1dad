#include "ServiceDatabase.h"

#include <fmt/format.h>

#include "canvas/Unicode.h"
#include "values/Error.h"
#include "world/Files.h"

namespace Ostra {

namespace fs = std::filesystem;

namespace {

constexpr const char* kTables =
    "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL;"
    "CREATE TABLE IF NOT EXISTS cities (user INTEGER, server INTEGER, city TEXT, PRIMARY KEY (user, server));"
    "CREATE TABLE IF NOT EXISTS remembered (kind TEXT, name TEXT, value TEXT, PRIMARY KEY (kind, name));"
    // Players' data for finding opponents without reading cities
    "CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY, hall INTEGER, honour INTEGER, shield INTEGER);"
    "CREATE INDEX IF NOT EXISTS neighbours ON players (hall, honour);"
    // Messages that wait for a player
    "CREATE TABLE IF NOT EXISTS news (player INTEGER, type TEXT, message TEXT);"
    "CREATE INDEX IF NOT EXISTS newsOf ON news (player);"
    "CREATE TABLE IF NOT EXISTS raids (id INTEGER PRIMARY KEY AUTOINCREMENT, attacker INTEGER, isOver INTEGER, match "
    "TEXT);"
    "CREATE INDEX IF NOT EXISTS raidsOf ON raids (attacker, isOver);"
    "CREATE TABLE IF NOT EXISTS texts (raid INTEGER, phase INTEGER, text TEXT);"
    "CREATE INDEX IF NOT EXISTS textsOf ON texts (raid);"
    "CREATE TABLE IF NOT EXISTS ladders (ladder INTEGER, place INTEGER, player INTEGER, PRIMARY KEY (ladder, place));"
    "CREATE UNIQUE INDEX IF NOT EXISTS placesOf ON ladders (ladder, player);"
    // Players' data that rankings show
    "CREATE TABLE IF NOT EXISTS cards (id INTEGER PRIMARY KEY, honour INTEGER, might INTEGER, exp INTEGER, card TEXT);"
    "CREATE INDEX IF NOT EXISTS byHonour ON cards (honour);"
    "CREATE INDEX IF NOT EXISTS byMight ON cards (might);"
    "CREATE INDEX IF NOT EXISTS byExp ON cards (exp);"
    // Scores of players in a weekly event
    "CREATE TABLE IF NOT EXISTS events (id INTEGER PRIMARY KEY, week INTEGER, score INTEGER);"
    "CREATE INDEX IF NOT EXISTS byEvent ON events (week, score);"
    "CREATE TABLE IF NOT EXISTS orders (id INTEGER PRIMARY KEY AUTOINCREMENT, player INTEGER, item TEXT, isPaid "
    "INTEGER);"
    "CREATE INDEX IF NOT EXISTS ordersOf ON orders (player);"
    "CREATE TABLE IF NOT EXISTS seals (id INTEGER PRIMARY KEY, seal TEXT)";

struct DamagedDatabase : Error {
  using Error::Error;
};

void check(int result, sqlite3* database) {
  if (result == SQLITE_CORRUPT || result == SQLITE_NOTADB) throw DamagedDatabase("{}", sqlite3_errmsg(database));
  if (result == SQLITE_OK) return;
  const char* const file = sqlite3_db_filename(database, nullptr);  // null if it couldn't be opened
  throw Error("The database '{}' failed: {}", file ? file : "", sqlite3_errmsg(database));
}

fs::path besides(const fs::path& file, const char* more) { return file.string() + more; }

// The files of a database: the data, the write-ahead log and its index.
constexpr const char* kParts[] = {"", "-wal", "-shm"};

void discard(const fs::path& file) {
  for (const char* const part : kParts) fs::remove(besides(file, part));
}

void move(const fs::path& file, const fs::path& to) {
  discard(to);
  for (const char* const part : kParts)
    if (fs::exists(besides(file, part))) fs::rename(besides(file, part), besides(to, part));
}

}  // namespace

void ServiceDatabase::close() {
  known_.clear();
  database_.reset();
}

void ServiceDatabase::open(const fs::path& file) {
  close();
  sqlite3* opened = nullptr;
  const int result = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &opened);
  database_.reset(opened);
  check(result, opened);
  check(sqlite3_exec(opened, kTables, nullptr, nullptr, nullptr), opened);
  if (!isSound()) throw DamagedDatabase("The database is damaged");
}

ServiceDatabase::ServiceDatabase(const fs::path& file) {
  const fs::path copy = besides(file, ".last");
  try {
    const bool isEmpty = !file.empty() && (!fs::exists(file) || fs::is_empty(file));
    if (isEmpty && fs::exists(copy)) throw DamagedDatabase("The database is missing or empty, but it has a copy");
    open(file);
  } catch (const DamagedDatabase&) {
    const fs::path repaired = besides(file, ".tried");
    const bool isKept = fs::exists(copy);
    discard(repaired);
    try {
      if (isKept) replaceFile(repaired, readFile(copy).value());
      open(repaired);
    } catch (const DamagedDatabase&) {  // keeps the damaged file and its copy, so that one can be repaired by hand
      close();
      discard(repaired);
      throw Error("{0} and its copy {0}.last are damaged. Repair one of them, or move both away to start without data.",
          file.string());
    }
    close();
    if (fs::exists(file)) move(file, besides(file, ".damaged"));
    move(repaired, file);
    open(file);
    fmt::print(stderr, "{0} was damaged and is now {0}.damaged. {1}\n", file.string(),
        isKept ? "The copy from the last start replaces it." : "The service starts without data.");
  }
  if (file.empty()) return;
  // Moves all changes from SQLite's write-ahead log into the main file, because SQLite doesn't report a damaged log.
  Query(*this, "PRAGMA wal_checkpoint(TRUNCATE)").next();
  copyTo(copy);
}

bool ServiceDatabase::isSound() const {
  Query said(*this, "PRAGMA quick_check(1)");
  return said.next() && said.text(0) == "ok";
}

void ServiceDatabase::copyTo(const fs::path& file) const {
  const fs::path made = besides(file, ".new");
  fs::remove(made);
  Query(*this, "VACUUM INTO ?", made.string()).next();
  fs::rename(made, file);
}

void ServiceDatabase::Query::StatementRecycler::operator()(sqlite3_stmt* statement) const {
  sqlite3_reset(statement);
  sqlite3_clear_bindings(statement);
  owner->known_.emplace(sqlite3_sql(statement), statement);
}

void ServiceDatabase::Query::prepare(const ServiceDatabase& owner, std::string_view text) {
  if (const auto known = owner.known_.find(text); known != owner.known_.end()) {
    statement_ = {known->second.release(), StatementRecycler{&owner}};
    owner.known_.erase(known);
    return;
  }
  sqlite3_stmt* made = nullptr;
  sqlite3* const database = owner.database_.get();
  check(sqlite3_prepare_v2(database, text.data(), static_cast<int>(text.size()), &made, nullptr), database);
  statement_ = {made, StatementRecycler{&owner}};
}

void ServiceDatabase::Query::bind(int place, std::string_view text) {
  if (!isValidUtf8(text)) throw Error("Only valid UTF-8 can be stored");
  sqlite3_bind_text(statement_.get(), place, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT);
}

bool ServiceDatabase::Query::next() {
  const int result = sqlite3_step(statement_.get());
  if (result != SQLITE_ROW && result != SQLITE_DONE) check(result, sqlite3_db_handle(statement_.get()));
  return result == SQLITE_ROW;
}

std::string_view ServiceDatabase::Query::text(int column) const {
  return {reinterpret_cast<const char*>(sqlite3_column_text(statement_.get(), column)),
      static_cast<size_t>(sqlite3_column_bytes(statement_.get(), column))};
}

ServiceDatabase::Transaction::~Transaction() {
  if (isOver_) return;
  try {
    owner_.run("ROLLBACK TO change");
    owner_.run("RELEASE change");
  } catch (const std::exception&) {  // ROLLBACK fails if SQLite has already undone the changes
  }
}

void ServiceDatabase::Transaction::commit() {
  owner_.run("RELEASE change");
  isOver_ = true;
}

}  // namespace Ostra
