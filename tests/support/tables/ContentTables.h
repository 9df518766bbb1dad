#pragma once

#include <string>
#include <string_view>

#include "tables/ExcelData.h"

namespace Ostra {

// Returns all tables of content/ as the client receives them. The test fails if they have faults.
const TableFiles& contentTables();

// Loads all tables into the current world.
void loadTables();

// Returns a table with these rows. They are written as in content/tables/: one line with the columns, then one line per
// row. Spaces may replace tabs if no value contains a space.
TableFile tableFile(const std::string& table, std::string_view rows);
// Replaces all rows of a loaded table. `rows` is written as for tableFile().
void loadTable(const std::string& table, std::string_view rows);

}  // namespace Ostra
