#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// Reads content/tables/schema.txt. The file explains its own format.

struct Column {
  std::string name;
  std::string type;  // string, int32, float32, bool or uint8
  // The values must exist in this column of this table, except for "", "-1" and "0". Empty: any value is allowed.
  std::string table, column;
  std::string family;
  bool isNeeded = false;
  std::string note;
  int line = 0;

  bool refers() const { return !table.empty(); }
};

// Columns that code can access by index, such as Rank1 to Rank20: see `each` and `family` in schema.txt.
struct ColumnFamily {
  std::string name;
  std::string type;
  std::vector<std::string> columns;
};

struct Table {
  std::string name;
  std::string note;
  std::vector<Column> columns;
  std::vector<ColumnFamily> families;
  int line = 0;

  const Column* column(std::string_view wanted) const;
};

// Throws std::runtime_error with the place of the first error.
std::vector<::Table> readSchema(const std::filesystem::path& file);

// Returns a hash of tables, columns and types. The packer uses it to notice that it was built for an older schema.
size_t hashOf(const std::vector<::Table>& tables);
