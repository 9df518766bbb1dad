#pragma once

#include <map>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "../tables/Schema.h"
#include "Packing.h"

// A configuration table from its text files: see content/tables/README.md.
class TsvTable {
public:
  explicit TsvTable(::Table schema) : schema_(std::move(schema)), files_(schema_.columns.size()) {}

  // Adds the content of a file: new rows, or more columns of known rows.
  void read(Packing& packing, const std::string& file, std::string_view content);

  struct Row {
    std::string place;               // file and line of the row, for error messages
    std::vector<std::string> cells;  // in the order of the schema
    std::map<size_t, std::string> otherPlaces;  // places of the cells from other files, by column
  };

  const ::Table& schema() const { return schema_; }
  const std::vector<Row>& rows() const { return rows_; }
  const Row* row(const std::string& listId) const;
  const std::string& cell(const Row& row, std::string_view column) const;
  // Returns the file and line of a cell. If the cell is empty, returns those of the row.
  const std::string& placeOf(const Row& row, std::string_view column) const;
  // Returns the first file with this column; empty: there is none.
  const std::string& fileOf(size_t column) const { return files_[column]; }
  bool holds(const std::string& column, const std::string& value) const;  // true: a row has this value in this column
  void set(const Row& row, std::string_view column, std::string value);
  void copy(Row row, std::string listId);  // adds a copy of the row with `listId` as its id

  std::string packed() const;

private:
  size_t place(std::string_view column) const;

  const ::Table schema_;            // `::`, because the client also has a class Table
  std::vector<std::string> files_;  // for each column, the first file that contains it
  std::vector<Row> rows_;
  std::map<std::string, size_t> byListId_;
  mutable std::map<std::string, std::unordered_set<std::string>> values_;
};
