#pragma once

#include <atomic>
#include <mutex>

#include "tables/Table.h"
#include "world/Global.h"

namespace Ostra {

// Where the rows of one table are while the game runs. A worker reads a file and puts the whole table here; the main
// thread may look rows up meanwhile and sees the earlier ones. Earlier ones stay, since others may hold their rows, and
// a file that didn't change isn't read again: so only real updates take memory.
class LoadedTable {
public:
  explicit LoadedTable(TableClass table) : table_(table) {}

  const char* name() const { return table_.name; }
  const Type& rowType() const { return table_.row; }
  void read(const TableFile& file);  // throws, and changes nothing, when the file is damaged
  const TableRows* rows() const { return current_.load(std::memory_order_acquire); }  // none before the first read
  void reportMissing(std::string_view listId) const;

private:
  TableClass table_;
  std::atomic<const TableRows*> current_ = nullptr;
  std::mutex mutex_;
  std::vector<std::unique_ptr<const TableRows>> all_;
};

// The lookups of one table, typed. ExcelData offers them under the table's name.
template <class Row>
class TableOf : public LoadedTable {
public:
  TableOf() : LoadedTable({Row::TableName, typeOf<Row>(), sizeof(Row), Row::FieldCount}) {}
  static TableOf& get() { return service<TableOf>(); }

  Table<Row> all() const { return Table<Row>(rows()); }
  bool has(std::string_view listId) const { return listId.data() && all().find(listId); }
  const Row* row(std::string_view listId) const {
    const Row* found = listId.data() ? all().find(listId) : nullptr;
    if (!found) [[unlikely]]
      reportMissing(listId);
    return found;
  }
  std::vector<std::string> keys() const {
    std::vector<std::string> keys;
    for (const Row& row : all()) keys.push_back(row.ListID);
    return keys;
  }
};

}  // namespace Ostra
