#pragma once

#include <string>
#include <string_view>

#include "tables/ExcelData.h"

namespace Ostra {

// All tables of content/, as the client gets them. The test fails when they have a fault.
const TableFiles& contentTables();

// Loads them into the present world.
void loadTables();

// Gives one table rows of its own, written as in content/tables/: a line with the columns, then one for each row.
// Blanks may stand for tabs where no text holds any.
TableFile tableFile(const std::string& table, std::string_view rows);
void loadTable(const std::string& table, std::string_view rows);

}  // namespace Ostra
