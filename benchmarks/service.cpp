#include <sqlite3.h>

#include <filesystem>

#include "Bench.h"
#include "service/Cities.h"
#include "world/Files.h"

namespace Ostra::bench {
namespace {

// A building that is moved, with a thousand players kept, against a bare transaction that writes the same row.
void aBuildingRequest() {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / "ostra-bench-service";
  std::filesystem::remove_all(folder);
  std::filesystem::create_directories(folder);
  const GameTables tables("content");
  const Json newCity = parseJson(readFile("content/service/cities/new.json").value(), "new.json");
  Store store(folder / "cities");
  Cities cities(tables, newCity, store);
  for (int64_t user = 0; user < 1000; ++user) cities.set({user, 1}, newCity.as_object());

  int64_t count = 0;
  const auto request = [&] {
    ++count;
    const City::Request asked{
        .message = "C2S_Building_Move", .building = 10003, .time = {}, .parameters = {"5", count % 2 ? "5" : "6"}};
    benchmark::DoNotOptimize(cities.answer({count % 1000, 1}, asked));
  };
  duration("service_building_request", "us", 400, request);

  sqlite3* database = nullptr;
  sqlite3_open((folder / "peer").c_str(), &database);
  sqlite3_exec(database,
      "PRAGMA journal_mode = WAL; PRAGMA synchronous = FULL; CREATE TABLE cities (id INTEGER PRIMARY KEY, city TEXT)",
      nullptr, nullptr, nullptr);
  const std::string text = writeJson(newCity);
  const auto write = [&] {
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(database, "INSERT OR REPLACE INTO cities VALUES (?, ?)", -1, &statement, nullptr);
    sqlite3_bind_int64(statement, 1, ++count % 1000);
    sqlite3_bind_text(statement, 2, text.data(), static_cast<int>(text.size()), SQLITE_STATIC);
    sqlite3_step(statement);
    sqlite3_finalize(statement);
  };
  ratio("service_request_to_bare_write", 2, request, write);
  sqlite3_close(database);
  std::filesystem::remove_all(folder);
}

const Set kService("service", &aBuildingRequest);

}  // namespace
}  // namespace Ostra::bench
