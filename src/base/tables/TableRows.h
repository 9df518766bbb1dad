#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "tables/TableText.h"

namespace Ostra {

class ByteReader;

// The content of a table's file. It stays in memory, because the texts in the rows refer to it.
using TableFile = std::shared_ptr<const std::string>;

// Describes a table and its row class.
struct TableDescription {
  const char* name;
  const Type& row;
  size_t rowSize;
  int32_t columns;
};

// The rows of a table. They are read once and never change. Table<Row> gives typed access.
class TableRows {
public:
  // Throws if the file is incomplete. If the number of columns differs, the table is empty.
  TableRows(const TableDescription& table, TableFile file);

  const std::string& file() const { return *file_; }
  size_t size() const { return size_; }
  const std::byte* row(size_t index) const { return rows_.get() + index * rowSize_; }
  const std::byte* find(std::string_view listId) const;  // null if there is no such row

private:
  struct IdSlot {
    uint32_t hash;
    uint32_t key;  // position in keys_
    uint32_t row;  // row number from 1; 0: free slot
  };

  void readRows(ByteReader& reader, const TableDescription& table, int32_t count);
  bool addId(std::string_view listId);  // returns false if an earlier row has the same id
  size_t slotOf(std::string_view listId, uint32_t hash) const;

  TableFile file_;
  size_t rowSize_;
  size_t size_ = 0;
  std::unique_ptr<std::byte[]> rows_;  // the rows, one directly after another
  std::vector<IdSlot> slots_;          // A hash table of the rows' ids, filled to at most 75 %.
  std::string keys_;                   // All ids in one text, so that a lookup touches little memory.
};

}  // namespace Ostra
