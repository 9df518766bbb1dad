#pragma once

#include <atomic>
#include <mutex>

#include "tables/Table.h"
#include "world/Global.h"

namespace Ostra {

// The rows of one table in the running game. A worker reads a file and replaces the whole table at once. The previous
// rows are kept, because the main thread may still use them. A file that hasn't changed isn't read again, so only real
// updates need memory.
class LoadedTable {
public:
  explicit LoadedTable(TableDescription table) : table_(table) {}

  const char* name() const { return table_.name; }
  const Type& rowType() const { return table_.row; }
  void read(const TableFile& file);  // throws and changes nothing if the file is damaged
  const TableRows* rows() const { return current_.load(std::memory_order_acquire); }  // null before the first read
  void reportMissing(std::string_view listId) const;

private:
  TableDescription table_;
  std::atomic<const TableRows*> current_ = nullptr;
  std::mutex mutex_;
  std::vector<std::unique_ptr<const TableRows>> all_;
};

// Typed access to one table. ExcelData offers it under the table's name.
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
