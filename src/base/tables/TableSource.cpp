#include "tables/TableSource.h"

#include <algorithm>

#include "tables/ExcelData.h"
#include "tables/LoadedTable.h"

namespace Ostra {

const TableSource& loadedTables() {
  static const struct : TableSource {
    const TableRows* rows(const TableClass& table) const override {
      const auto found = std::ranges::find_if(
          ExcelTables::all(), [&](TableGetter get) { return std::string_view(get().name()) == table.name; });
      return (*found)().rows();
    }
  } tables;
  return tables;
}

}  // namespace Ostra
