#pragma once

#include <atomic>
#include <deque>
#include <mutex>

#include "tables/Table.h"
#include "world/Global.h"

namespace Ostra {

// Where the rows of one table are while the game runs. A worker reads a file and puts the whole table here; the main
// thread may look rows up meanwhile and sees the earlier ones.
class LoadedTable {
public:
  explicit LoadedTable(TableClass table) : table_(table) {}

  const char* name() const { return table_.name; }
  void read(const TableFile& file);  // throws, and changes nothing, when the file is damaged
  void dropReplaced();               // on the main thread: the tables that no lookup sees any more

  // None before the first read.
  std::shared_ptr<const TableRows> rows() const;

protected:
  using Rows = std::shared_ptr<const TableRows>;
  const Rows* current() const { return current_.load(std::memory_order_acquire); }
  void reportMissing(std::string_view listId) const;

private:
  TableClass table_;
  std::atomic<const Rows*> current_ = nullptr;
  std::mutex mutex_;
  std::deque<Rows> kept_;  // the current one is the last
};

// The lookups of one table, typed. ExcelData offers them under the table's name.
template <class Row>
class TableOf : public LoadedTable {
public:
  TableOf() : LoadedTable({Row::TableName, typeOf<Row>(), sizeof(Row), Row::FieldCount}) {}
  static TableOf& get() { return service<TableOf>(); }

  Table<Row> all() const { return Table<Row>(rows()); }
  bool has(std::string_view listId) const {
    const Rows* rows = current();
    return rows && listId.data() && (*rows)->find(listId);
  }
  TableRow<Row> row(std::string_view listId) const {
    const Rows* rows = current();
    const std::byte* found = rows && listId.data() ? (*rows)->find(listId) : nullptr;
    if (found) return TableRow<Row>(*rows, reinterpret_cast<const Row*>(found));
    reportMissing(listId);
    return nullptr;
  }
  std::vector<std::string> keys() const {
    std::vector<std::string> keys;
    for (const auto& row : all()) keys.push_back(row->ListID);
    return keys;
  }
};

}  // namespace Ostra
