#include "FuzzTarget.h"
#include "tables/ExcelData.h"
#include "tables/LoadedTable.h"
#include "tables/QualityTableItem.h"
#include "tables/StageTableItem.h"

namespace {

// Each row that was read must be found by its key, and all its columns must be readable.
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
  // A wrong number of columns is refused at once, so the right number is always set.
  std::string whole(bytes.substr(1));
  const bool isStage = bytes[0] & 1;
  if (whole.size() >= 8) whole[4] = whole[5] = whole[6] = 0, whole[7] = isStage ? 45 : 37;
  const auto file = std::make_shared<const std::string>(std::move(whole));
  if (isStage)
    tryTable<StageTableItem>(file);
  else
    tryTable<QualityTableItem>(file);
}
