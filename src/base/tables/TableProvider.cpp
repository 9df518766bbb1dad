#include "tables/TableProvider.h"

#include <unordered_map>

#include "tables/ExcelData.h"
#include "tables/LoadedTable.h"

namespace Ostra {

const TableProvider& loadedTables() {
  static const struct : TableProvider {
    const TableRows* rows(const TableDescription& table) const override { return named(table.name).rows(); }
    void miss(std::string_view table, std::string_view listId) const override { named(table).reportMissing(listId); }

    static const LoadedTable& named(std::string_view name) {
      static const auto byName = [] {
        std::unordered_map<std::string_view, TableGetter> getters;
        for (const TableGetter get : ExcelTables::all()) getters[get().name()] = get;
        return getters;
      }();
      return byName.at(name)();
    }
  } tables;
  return tables;
}

}  // namespace Ostra
