#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "tables/TableText.h"

namespace Ostra {

class ByteReader;

using TableFile = std::shared_ptr<const std::string>;  // its bytes. Rows keep them, as their texts stay in there

// What a row class says of its table.
struct TableClass {
  const char* name;
  const Type& row;
  size_t rowSize;
  int32_t columns;
};

// The rows of one table, read once and never changed. Table<Row> gives them their type.
class TableRows {
public:
  // Throws when the file ends too early. One with another number of columns gives an empty table.
  TableRows(const TableClass& table, TableFile file);

  const std::string& file() const { return *file_; }
  size_t size() const { return size_; }
  const std::byte* row(size_t index) const { return rows_.get() + index * rowSize_; }
  const std::byte* find(std::string_view listId) const;  // none when no row has it

private:
  struct Slot {
    uint32_t hash;
    uint32_t key;  // where it stands among the keys
    uint32_t row;  // counted from 1: 0 is a free slot
  };

  void readRows(ByteReader& reader, const TableClass& table, int32_t count);
  bool keep(std::string_view listId);  // false when an earlier row has it
  size_t slotOf(std::string_view listId, uint32_t hash) const;

  TableFile file_;
  size_t rowSize_;
  size_t size_ = 0;
  std::unique_ptr<std::byte[]> rows_;  // one after the other
  std::vector<Slot> slots_;            // rows by the hash of their key, at most three quarters full
  std::string keys_;                   // all of them side by side: a lookup then touches little memory
};

}  // namespace Ostra
