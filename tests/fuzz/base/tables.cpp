#include "FuzzTarget.h"
#include "tables/ExcelData.h"
#include "tables/LoadedTable.h"
#include "tables/QualityTableItem.h"
#include "tables/StageTableItem.h"

namespace {

// Every row that was read can be found, and each of its columns be looked at.
template <class Row>
void tryTable(const Ostra::TableFile& file) {
  const auto& table = Ostra::TableOf<Row>::get();
  Ostra::TableOf<Row>::get().read(file);
  for (const Row& row : table.all()) {
    if (table.row(row.ListID) != &row) __builtin_trap();
    for (const Ostra::Member* column : Ostra::typeOf<Row>().fields()) row.GetValue(column->name);
  }
}

}  // namespace

void Ostra::tryBytes(std::string_view bytes) {
  if (bytes.empty()) return;
  // Another number of columns is refused at once, so it is always the right one.
  std::string whole(bytes.substr(1));
  const bool isStage = bytes[0] & 1;
  if (whole.size() >= 8) whole[4] = whole[5] = whole[6] = 0, whole[7] = isStage ? 45 : 37;
  const auto file = std::make_shared<const std::string>(std::move(whole));
  isStage ? tryTable<StageTableItem>(file) : tryTable<QualityTableItem>(file);
}
