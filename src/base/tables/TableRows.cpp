#include "tables/TableRows.h"

#include <bit>
#include <cstring>

#include "core/Bytes.h"
#include "world/Log.h"

namespace Ostra {

namespace {

enum class ColumnType { Text, Word, Byte, Flag };

ColumnType columnTypeOf(const Type& type) {
  if (&type == &typeOf<TableText>()) return ColumnType::Text;
  if (&type == &typeOf<bool>()) return ColumnType::Flag;
  return &type == &typeOf<uint8_t>() ? ColumnType::Byte : ColumnType::Word;
}

constexpr size_t kSizeInRow[] = {sizeof(TableText), 4, 1, 1};
constexpr size_t kLeastSizeInFile[] = {2, 4, 1, 1};

// Adjacent columns of the same type, which are read together.
struct SameTypeColumns {
  ColumnType kind;
  size_t offset;
  size_t count;
};

std::vector<SameTypeColumns> blocksOf(const Type& row) {
  std::vector<SameTypeColumns> blocks;
  for (const Member& column : row.ownMembers()) {
    if (column.isMethod()) continue;
    const ColumnType kind = columnTypeOf(column.type());
    const size_t offset = static_cast<size_t>(column.offset);
    if (!blocks.empty() && blocks.back().kind == kind &&
        blocks.back().offset + blocks.back().count * kSizeInRow[static_cast<size_t>(kind)] == offset)
      ++blocks.back().count;
    else
      blocks.push_back({kind, offset, 1});
  }
  return blocks;
}

size_t leastSizeInFile(const std::vector<SameTypeColumns>& blocks) {
  size_t size = 0;
  for (const SameTypeColumns& block : blocks) size += block.count * kLeastSizeInFile[static_cast<size_t>(block.kind)];
  return size;
}

uint32_t hashOf(std::string_view listId) { return static_cast<uint32_t>(std::hash<std::string_view>()(listId)); }

}  // namespace

TableRows::TableRows(const TableDescription& table, TableFile file) : file_(std::move(file)), rowSize_(table.rowSize) {
  ByteReader reader(*file_);
  const auto rows = reader.big<int32_t>();
  const auto columns = reader.big<int32_t>();
  if (columns != table.columns)
    Log::error("{}的数据列数和代码记录列数不匹配", table.name);
  else if (rows > 0)
    readRows(reader, table, rows);
}

void TableRows::readRows(ByteReader& reader, const TableDescription& table, int32_t count) {
  const std::vector<SameTypeColumns> blocks = blocksOf(table.row);
  const size_t rows = static_cast<size_t>(count);
  if (rows > reader.left() / leastSizeInFile(blocks))
    throw Error("{} rows don't fit into the remaining {} bytes", rows, reader.left());
  rows_ = std::make_unique_for_overwrite<std::byte[]>(rows * rowSize_);
  slots_.resize(std::bit_ceil(rows + rows / 3 + 1));

  for (size_t i = 0; i < rows; ++i) {
    std::byte* const row = rows_.get() + size_ * rowSize_;
    for (const SameTypeColumns& block : blocks) {
      std::byte* to = row + block.offset;
      switch (block.kind) {
        case ColumnType::Text:
          for (size_t n = 0; n < block.count; ++n, to += sizeof(TableText)) {
            const TableText text(reinterpret_cast<const uint8_t*>(reader.bytes(2).data()));
            reader.bytes(text.size());
            std::memcpy(to, &text, sizeof text);
          }
          break;
        case ColumnType::Word: {
          const char* from = reader.bytes(block.count * 4).data();
          for (size_t n = 0; n < block.count; ++n, to += 4, from += 4) {
            uint32_t word;
            std::memcpy(&word, from, 4);
            if constexpr (std::endian::native == std::endian::little) word = __builtin_bswap32(word);
            std::memcpy(to, &word, 4);
          }
          break;
        }
        case ColumnType::Byte: std::memcpy(to, reader.bytes(block.count).data(), block.count); break;
        case ColumnType::Flag:
          for (const char flag : reader.bytes(block.count)) *to++ = std::byte{flag != 0};
          break;
      }
    }
    // The ListID is the first column of every table.
    const std::string_view listId = reinterpret_cast<const TableText*>(row)->view();
    if (!addId(listId)) Log::error("{}表,相同的Key:{}", table.name, listId);
  }
}

bool TableRows::addId(std::string_view listId) {
  const uint32_t hash = hashOf(listId);
  IdSlot& slot = slots_[slotOf(listId, hash)];
  if (slot.row) return false;
  slot = {hash, static_cast<uint32_t>(keys_.size()), static_cast<uint32_t>(++size_)};
  keys_.append(listId.data() - 2, listId.size() + 2);  // copies the id together with its length, as in the file
  return true;
}

size_t TableRows::slotOf(std::string_view listId, uint32_t hash) const {
  const size_t mask = slots_.size() - 1;
  for (size_t at = hash & mask;; at = (at + 1) & mask) {
    const IdSlot& slot = slots_[at];
    if (!slot.row) return at;
    if (slot.hash != hash) continue;
    const TableText found(reinterpret_cast<const uint8_t*>(keys_.data()) + slot.key);
    if (found.view() == listId) return at;
  }
}

const std::byte* TableRows::find(std::string_view listId) const {
  if (slots_.empty()) return nullptr;
  const uint32_t row = slots_[slotOf(listId, hashOf(listId))].row;
  return row ? this->row(row - 1) : nullptr;
}

}  // namespace Ostra
