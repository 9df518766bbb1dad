#include "tables/ContentTables.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "../../../tools/pack/TsvTable.h"
#include "tables/LoadedTable.h"

namespace Ostra {

namespace {

constexpr const char* kContent = "content";

TableFiles packed() {
  Packing packing{kContent};
  packTables(packing);
  EXPECT_THAT(packing.faults, testing::IsEmpty());
  TableFiles files;
  for (auto& [place, bytes] : packing.files)
    files[place.stem()] = std::make_shared<const std::string>(std::move(bytes));
  return files;
}

}  // namespace

const TableFiles& contentTables() {
  static const TableFiles files = packed();
  return files;
}

void loadTables() {
  ASSERT_FALSE(contentTables().empty());
  ExcelData::SetIsLoadData(false);
  ExcelData::LoadAllLocalData(contentTables());
}

TableFile tableFile(const std::string& name, std::string_view rows) {
  static const std::vector<::Table> schema = readSchema(std::string(kContent) + "/tables/schema.txt");
  const auto table = std::ranges::find(schema, name, &::Table::name);
  if (table == schema.end()) throw Error("There is no table {}", name);
  std::string text(rows);
  if (text.find('\t') == std::string::npos) std::ranges::replace(text, ' ', '\t');
  Packing packing;
  TsvTable read(*table);
  read.read(packing, name, text);
  if (!packing.faults.empty()) throw Error("{}", packing.faults[0]);
  return std::make_shared<const std::string>(read.packed());
}

void loadTable(const std::string& name, std::string_view rows) {
  for (const TableGetter table : ExcelData::all())
    if (name == table().name()) table().read(tableFile(name, rows));
}

}  // namespace Ostra
