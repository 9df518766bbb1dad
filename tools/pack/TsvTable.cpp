#include "TsvTable.h"

#include <algorithm>
#include <charconv>
#include <set>

#include "canvas/Unicode.h"
#include "core/Bytes.h"

namespace {

std::vector<std::string_view> split(std::string_view text, char at) {
  std::vector<std::string_view> parts;
  for (size_t start = 0;;) {
    const size_t end = std::min(text.find(at, start), text.size());
    parts.push_back(text.substr(start, end - start));
    if (end == text.size()) return parts;
    start = end + 1;
  }
}

// Replaces \t, \n and \\ by the characters that they stand for.
std::string unescaped(std::string_view cell) {
  std::string text;
  for (size_t i = 0; i < cell.size(); ++i) {
    if (cell[i] == '\\' && i + 1 < cell.size()) {
      const char next = cell[++i];
      text += next == 't' ? '\t' : next == 'n' ? '\n' : next;
    } else {
      text += cell[i];
    }
  }
  return text;
}

template <class T>
bool writeNumber(std::string_view cell, Ostra::ByteWriter& to) {
  T value{};
  if (!cell.empty()) {
    const auto [end, error] = std::from_chars(cell.data(), cell.data() + cell.size(), value);
    if (error != std::errc() || end != cell.data() + cell.size()) return false;
  }
  to.big<T>(value);
  return true;
}

// Writes a cell in the client's format. Empty cells are 0, false or an empty text. Returns false if the cell doesn't
// fit the type.
bool write(std::string_view cell, const std::string& type, Ostra::ByteWriter& to) {
  if (type == "int32") return writeNumber<int32_t>(cell, to);
  if (type == "uint8") return writeNumber<uint8_t>(cell, to);
  if (type == "float32") return writeNumber<float>(cell, to);
  if (type == "bool") {
    const bool value = cell == "1" || cell == "true";
    if (!value && cell != "0" && cell != "false" && !cell.empty()) return false;
    to.big<bool>(value);
    return true;
  }
  if (cell.size() > 65535) return false;
  to.big<uint16_t>(cell.size());
  to.bytes(cell);
  return true;
}

// Describes the cells that write() accepts, for error messages.
std::string_view valuesOf(const std::string& type) {
  if (type == "int32") return "a whole number up to 2147483647";
  if (type == "uint8") return "a whole number from 0 to 255";
  if (type == "float32") return "a number";
  return type == "bool" ? "0, 1, true or false" : "a text of at most 65535 bytes";
}

}  // namespace

void TsvTable::read(Packing& packing, const std::string& file, std::string_view content) {
  constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
  if (content.starts_with(kByteOrderMark)) content.remove_prefix(kByteOrderMark.size());
  std::vector<size_t> columns;
  std::set<std::string_view> keys;
  int number = 0;
  for (std::string_view line : split(content, '\n')) {
    ++number;
    if (line.ends_with('\r')) line.remove_suffix(1);
    if (line.empty()) continue;
    const std::string place = fmt::format("{}:{}", file, number);
    if (!Ostra::isValidUtf8(line))
      return packing.fault(fmt::format("{}: the text isn't UTF-8. Save the file as UTF-8.", place));
    if (line.starts_with('"') || line.find("\t\"") != line.npos)
      return packing.fault(fmt::format("{}: a cell begins with \". Save the file without quotes around cells.", place));
    const auto cells = split(line, '\t');
    if (std::ranges::all_of(cells, &std::string_view::empty)) continue;
    if (cells[0].empty()) return packing.fault(fmt::format("{}: the first cell is empty. It must have an id.", place));
    if (const size_t space = cells[0].find(' '); space != cells[0].npos)
      return packing.fault(
          fmt::format("{}: there is a space behind '{}'. Ids have no spaces, and cells are separated by tabs.", place,
              cells[0].substr(0, space)));

    if (columns.empty()) {
      for (const std::string_view name : cells) {
        columns.push_back(this->place(name));
        if (columns.back() == schema_.columns.size())
          return packing.fault(fmt::format("{}: {} has no column '{}'", place, schema_.name, name));
        if (std::string& first = files_[columns.back()]; first.empty()) first = file;
      }
      if (columns[0] != 0) return packing.fault(fmt::format("{}: the first column must be ListID", place));
      continue;
    }

    if (cells.size() > columns.size()) {
      packing.fault(fmt::format("{}: {} cells, but {} columns", place, cells.size(), columns.size()));
      continue;
    }
    if (!keys.insert(cells[0]).second) {
      packing.fault(fmt::format("{}: '{}' occurs twice in this file", place, cells[0]));
      continue;
    }
    const auto [known, isNew] = byListId_.try_emplace(unescaped(cells[0]), rows_.size());
    if (isNew) rows_.push_back({place, std::vector<std::string>(schema_.columns.size())});
    Row& row = rows_[known->second];
    row.cells[0] = known->first;
    for (size_t i = 1; i < cells.size(); ++i) {
      std::string& cell = row.cells[columns[i]];
      if (cells[i].empty()) continue;
      if (!cell.empty())
        packing.fault(fmt::format("{}: {} of '{}' already has a value at {}", place, schema_.columns[columns[i]].name,
            known->first, placeOf(row, schema_.columns[columns[i]].name)));
      cell = unescaped(cells[i]);
      if (!isNew) row.otherPlaces[columns[i]] = place;
      const std::string& type = schema_.columns[columns[i]].type;
      Ostra::ByteWriter unused;
      if (!write(cell, type, unused)) {
        const std::string& name = schema_.columns[columns[i]].name;
        packing.fault(fmt::format("{}: {} is '{}', but must be {}", place, name, cell, valuesOf(type)));
        cell.clear();
      }
    }
  }
}

const TsvTable::Row* TsvTable::row(const std::string& listId) const {
  const auto found = byListId_.find(listId);
  return found == byListId_.end() ? nullptr : &rows_[found->second];
}

size_t TsvTable::place(std::string_view column) const {
  const auto& columns = schema_.columns;
  return static_cast<size_t>(std::find_if(columns.begin(), columns.end(), [&](const Column& c) {
    return c.name == column;
  }) - columns.begin());
}

const std::string& TsvTable::cell(const Row& row, std::string_view column) const { return row.cells.at(place(column)); }

const std::string& TsvTable::placeOf(const Row& row, std::string_view column) const {
  const auto other = row.otherPlaces.find(place(column));
  return other == row.otherPlaces.end() ? row.place : other->second;
}

void TsvTable::set(const Row& row, std::string_view column, std::string value) {
  rows_[byListId_.at(row.cells[0])].cells.at(place(column)) = std::move(value);
}

void TsvTable::copy(Row row, std::string listId) {
  byListId_.emplace(listId, rows_.size());
  row.cells[0] = std::move(listId);
  rows_.push_back(std::move(row));
}

bool TsvTable::holds(const std::string& column, const std::string& value) const {
  const auto [values, isNew] = values_.try_emplace(column);
  if (isNew)
    for (const Row& row : rows_) values->second.insert(cell(row, column));
  return values->second.contains(value);
}

std::string TsvTable::packed() const {
  Ostra::ByteWriter file;
  file.big<int32_t>(rows_.size());
  file.big<int32_t>(schema_.columns.size());
  for (const Row& row : rows_)
    for (size_t i = 0; i < row.cells.size(); ++i) write(row.cells[i], schema_.columns[i].type, file);
  return file.take();
}
