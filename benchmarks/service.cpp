#include <sqlite3.h>
#include <unistd.h>

#include <filesystem>

#include "Bench.h"
#include "fight/Fight.h"
#include "service/Cities.h"
#include "world/Files.h"

namespace Ostra::bench {
namespace {

const std::filesystem::path kFolder =
    std::filesystem::temp_directory_path() / fmt::format("ostra-bench-service-{}", getpid());

// Writes as much data as a request, but without the service: one row in one transaction. The text changes each time,
// because writing an unchanged text would cost nothing.
class DatabaseWriteForComparison {
public:
  DatabaseWriteForComparison() {
    sqlite3_open((kFolder / "peer").c_str(), &database_);
    sqlite3_exec(database_,
        "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; CREATE TABLE texts (id INTEGER PRIMARY KEY, text TEXT)",
        nullptr, nullptr, nullptr);
  }
  ~DatabaseWriteForComparison() { sqlite3_close(database_); }
  void operator()(std::string text) {
    text += std::to_string(count_);
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(database_, "INSERT OR REPLACE INTO texts VALUES (?, ?)", -1, &statement, nullptr);
    sqlite3_bind_int64(statement, 1, ++count_ % 1000);
    sqlite3_bind_text(statement, 2, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
    sqlite3_step(statement);
    sqlite3_finalize(statement);
  }

private:
  sqlite3* database_ = nullptr;
  int64_t count_ = 0;
};

// A service with a thousand players.
class CrowdedService {
public:
  CrowdedService() : newCity(parseJson(readFile("content/service/cities/new.json").value(), "new.json")) {
    for (int64_t user = 0; user < players; ++user) {
      cities.answer({user, 1}, {.message = "1"});
      cities.change({user, 1}, {{"gold", 1'000'000}, {"level", 2}, {"instances", JsonArray{Fight::airship()}}});
      ask(user, "C2S_Hanger_Add_Lineup", {"1", "1000000", "0", "0", "1"});
    }
  }

  void ask(int64_t user, std::string_view message, std::vector<std::string> parameters, int64_t building = 0) {
    ServiceDatabase::Transaction transaction(database);  // saved in a transaction, as the service does it
    const City::Request asked{
        .message = message, .building = building, .time = now, .parameters = std::move(parameters)};
    benchmark::DoNotOptimize(cities.answer({user, 1}, asked));
    transaction.commit();
  }

  const int64_t players = 2 * repetitions(500);
  const GameTables tables{"content"};
  const Json newCity;
  ServiceDatabase database{kFolder / "cities"};
  Cities cities{tables, newCity, database};
  WallTime now{std::chrono::hours(24 * 365 * 50)};
};

void measureRequests(CrowdedService& crowd, DatabaseWriteForComparison& write) {
  int64_t count = 0;
  const std::string city = writeJson(crowd.cities.get({0, 1}));
  const Work bare = [&] { write(city); };
  const Work move = [&] {
    const bool isBack = ++count / crowd.players % 2 == 1;  // each player moves the building there and back
    crowd.ask(count % crowd.players, "C2S_Building_Move", {"5", isBack ? "5" : "6"}, 10003);
  };
  duration("service_building_request", "us", 400, move);
  ratio("service_request_to_bare_write", 2, move, bare);
  ratio(
      "service_search_to_bare_write", 2,
      [&] { crowd.ask(++count % crowd.players, "C2S_Search_opponents", {"0", "0"}); }, bare);
}

// The last request of a raid on a player. It saves both cities, the report, and 200 kB of the replay.
void measureRaidResult(CrowdedService& crowd, DatabaseWriteForComparison& write) {
  const std::string replay(200'000, '7');
  const std::string last = writeJson({{"cmds",
      {{{"testData", replay}}, {{"testData", "r:1,s:3,h:30,f:900,w:1,g:0,o:0,d:99,b:9,k:1,u:9,n:0,x:0,id:1"}}}}});
  const std::string asMuch = replay + writeJson(crowd.cities.get({0, 1})) + writeJson(crowd.cities.get({1, 1}));
  std::vector<double> ratios;
  const auto timed = [](const auto& work) {
    const auto begun = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begun).count();
  };
  for (int64_t user = 0; user < repetitions(99); ++user) {
    crowd.ask(user, "C2S_Search_opponents", {"0", "0"});
    crowd.ask(user, "C2S_Battle_Log", {"0", R"({"cmds": []})"});
    crowd.now += std::chrono::minutes(1);
    const double ours = timed([&] { crowd.ask(user, "C2S_Battle_Log", {"4", last}); });
    ratios.push_back(ours / timed([&] { write(asMuch); }));
  }
  printResult("service_raid_result_to_bare_write", median(ratios), "x", 2);
}

void run() {
  std::filesystem::remove_all(kFolder);
  std::filesystem::create_directories(kFolder);
  {
    CrowdedService crowd;
    DatabaseWriteForComparison write;
    measureRequests(crowd, write);
    measureRaidResult(crowd, write);
  }
  std::filesystem::remove_all(kFolder);
}

const BenchmarkSuite kService("service", &run);

}  // namespace
}  // namespace Ostra::bench
