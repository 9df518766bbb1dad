#include <malloc.h>
#include <sqlite3.h>

#include <fstream>
#include <random>
#include <unordered_map>

#include "Bench.h"
#include "core/Bytes.h"
#include "tables/ExcelData.h"
#include "tables/StageTableItem.h"
#include "world/World.h"

namespace Ostra::bench {
namespace {

using benchmark::DoNotOptimize;

int rowCount() { return repetitions(100'000); }

std::string idOf(int row) { return fmt::format("stage_{}", row); }

// Calls `text` or `number` for each value of each row. The table has 45 columns with typical values.
template <class OnText, class OnNumber>
void eachValue(const OnText& text, const OnNumber& number) {
  std::mt19937 random(1);
  for (int row = 0; row < rowCount(); ++row) {
    text(idOf(row));
    for (const Member& column : typeOf<StageTableItem>().ownMembers()) {
      if (column.isMethod() || column.name == "ListID") continue;
      const int value = static_cast<int>(random() % 100'000);
      if (&column.type() == &typeOf<TableText>())
        text(fmt::format("{}_{}", column.name.substr(0, value % 20), value));
      else
        number(value, &column.type() == &typeOf<float>());
    }
  }
}

TableFile makeFile() {
  ByteWriter writer;
  writer.big<int32_t>(rowCount());
  writer.big<int32_t>(StageTableItem::FieldCount);
  eachValue(
      [&](const std::string& text) {
        writer.big<uint16_t>(text.size());
        writer.bytes(text);
      },
      [&](int value, bool isFloat) {
        if (isFloat)
          writer.big<float>(value);
        else
          writer.big<int32_t>(value);
      });
  return std::make_shared<const std::string>(writer.take());
}

// The rows of makeFile(), but in an SQLite database in memory.
class BaselineSqliteTable {
public:
  BaselineSqliteTable() {
    sqlite3_open(":memory:", &database_);
    std::string columns, places;
    for (int i = 0; i < StageTableItem::FieldCount; ++i) {
      columns += fmt::format("{}c{}", i ? "," : "", i);
      places += i ? ",?" : "?";
    }
    run("CREATE TABLE rows (" + columns + ")");
    run("BEGIN");
    sqlite3_stmt* insert = prepare("INSERT INTO rows VALUES (" + places + ")");
    int at = 0;
    const auto next = [&] {
      if (at < StageTableItem::FieldCount) return;
      sqlite3_step(insert);
      sqlite3_reset(insert);
      at = 0;
    };
    eachValue(
        [&](const std::string& text) {
          sqlite3_bind_text(insert, ++at, text.data(), static_cast<int>(text.size()), SQLITE_TRANSIENT);
          next();
        },
        [&](int value, bool isFloat) {
          if (isFloat)
            sqlite3_bind_double(insert, ++at, value);
          else
            sqlite3_bind_int(insert, ++at, value);
          next();
        });
    sqlite3_finalize(insert);
    run("COMMIT");
    select_ = prepare("SELECT * FROM rows");
  }
  ~BaselineSqliteTable() {
    sqlite3_finalize(select_);
    sqlite3_close(database_);
  }

  // Reads every value once without keeping it.
  void read() {
    size_t sum = 0;
    while (sqlite3_step(select_) == SQLITE_ROW)
      for (int i = 0; i < StageTableItem::FieldCount; ++i) {
        if (sqlite3_column_type(select_, i) == SQLITE_TEXT)
          sum += reinterpret_cast<uintptr_t>(sqlite3_column_text(select_, i));
        else
          sum += static_cast<size_t>(sqlite3_column_int(select_, i));
      }
    DoNotOptimize(sum);
    sqlite3_reset(select_);
  }

private:
  void run(const std::string& sql) { sqlite3_exec(database_, sql.c_str(), nullptr, nullptr, nullptr); }
  sqlite3_stmt* prepare(const std::string& sql) {
    sqlite3_stmt* statement = nullptr;
    sqlite3_prepare_v2(database_, sql.c_str(), -1, &statement, nullptr);
    return statement;
  }

  sqlite3* database_ = nullptr;
  sqlite3_stmt* select_ = nullptr;
};

// Reads a value of /proc/self/status in KB. "VmRSS" is the current memory, "VmHWM" the highest since the last reset.
double memory(const std::string& name) {
  std::ifstream status("/proc/self/status");
  for (std::string line; std::getline(status, line);)
    if (line.starts_with(name)) return std::stod(line.substr(name.size() + 1));
  return 0;
}

void measureTableReading() {
  const TableFile file = makeFile();
  {
    malloc_trim(0);
    const double before = memory("VmRSS");
    std::ofstream("/proc/self/clear_refs") << 5;  // resets "VmHWM", the highest memory so far
    ExcelData::ReadStageTableItem(std::make_shared<const std::string>(*file));
    printResult("peak_memory_to_file", (memory("VmHWM") - before) * 1024 / static_cast<double>(file->size()), "x", 2.5);
  }
  BaselineSqliteTable database;
  const TableDescription table = {
      StageTableItem::TableName, typeOf<StageTableItem>(), sizeof(StageTableItem), StageTableItem::FieldCount};
  ratio("load_to_sqlite", 0.2, [&] { TableRows(table, file); }, [&] { database.read(); });
}

void measureLookup() {
  std::unordered_map<std::string, StageTableItem> map;
  std::vector<std::string> ids;
  for (const StageTableItem& row : ExcelData::GetStageDic()) {
    map.emplace(row.ListID, row);
    ids.push_back(row.ListID);
  }
  std::shuffle(ids.begin(), ids.end(), std::mt19937(1));
  int sum = 0;
  ratio(
      "lookup_to_unordered_map", 1.1,
      [&] {
        for (const std::string& id : ids) sum += ExcelData::GetStageTableItem(id)->Level;
        DoNotOptimize(sum);
      },
      [&] {
        for (const std::string& id : ids) sum += map.find(id)->second.Level;
        DoNotOptimize(sum);
      });
}

const BenchmarkSuite kTables("tables", [] {
  const World world;
  measureTableReading();
  measureLookup();
});

}  // namespace
}  // namespace Ostra::bench
