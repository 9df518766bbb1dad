// Writes the row classes of the configuration tables, and the lookups that ExcelData offers for each of them.

#include <fstream>
#include <iostream>
#include <iterator>
#include <sstream>

#include "Schema.h"

namespace {

constexpr const char* kMade = "// Made from content/tables/schema.txt.\n";

std::string cppType(const std::string& type) {
  if (type == "string") return "TableText";
  if (type == "float32") return "float";
  return type == "bool" ? "bool" : type + "_t";
}

std::string returned(const std::string& type) { return type == "string" ? "const TableText&" : cppType(type); }

void writeNote(std::ostream& out, const std::string& note, const char* indent) {
  std::istringstream lines(note);
  for (std::string line; std::getline(lines, line);) out << indent << "// " << line << "\n";
}

std::string rowHeader(const Table& table) {
  std::ostringstream out;
  out << kMade << "#pragma once\n\n#include \"tables/TableItemBase.h\"\n\nnamespace Ostra {\n\n";
  writeNote(out, table.note, "");
  out << "struct " << table.name << "TableItem : TableItemBase {\n";
  out << "  static constexpr int32_t FieldCount = " << table.columns.size() << ";\n";
  out << "  static constexpr const char* TableName = \"" << table.name << "\";\n\n";
  for (const Column& column : table.columns) {
    writeNote(out, column.note, "  ");
    const char* start = column.type == "string" ? "" : column.type == "bool" ? " = false" : " = 0";
    out << "  " << cppType(column.type) << " " << column.name << start << ";\n";
  }
  out << "\n  Value GetValue(std::string_view column) const;  // none: there is no such column\n";
  for (const ColumnFamily& family : table.families) {
    out << "  static constexpr int32_t " << family.name << "Count() { return " << family.columns.size() << "; }\n";
    out << "  " << returned(family.type) << " Get" << family.name << "ByIndex(int32_t index) const;\n";
  }
  out << "};\n\n}  // namespace Ostra\n";
  return out.str();
}

std::string rowSource(const Table& table) {
  const std::string row = table.name + "TableItem";
  std::ostringstream out;
  out << kMade << "#include \"tables/" << row << ".h\"\n\n#include \"tables/ExcelTables.h\"\n";
  out << "#include \"tables/LoadedTable.h\"\n\nnamespace Ostra {\n\n";

  out << "Value " << row << "::GetValue(std::string_view column) const { return typeOf<" << row
      << ">().get(this, column); }\n\n";
  for (const ColumnFamily& family : table.families) {
    out << "static constexpr " << cppType(family.type) << " " << row << "::* k" << row << family.name << "[] = {\n";
    for (const std::string& column : family.columns) out << "    &" << row << "::" << column << ",\n";
    out << "};\n"
        << returned(family.type) << " " << row << "::Get" << family.name << "ByIndex(int32_t index) const {\n";
    out << "  return this->*k" << row << family.name << "[familyIndex(index, " << family.columns.size() << ", \""
        << family.name << "\")];\n}\n\n";
  }

  const std::string lookups = "TableOf<" + row + ">::get()", name = table.name;
  out << "void ExcelTables::Read" << row << "(const TableFile& file) { " << lookups << ".read(file); }\n";
  out << "Table<" << row << "> ExcelTables::Get" << name << "Dic() { return " << lookups << ".all(); }\n";
  out << "const " << row << "* ExcelTables::Get" << row << "(std::string_view listId) { return " << lookups
      << ".row(listId); }\n";
  out << "bool ExcelTables::Has" << name << "ListID(std::string_view listId) { return " << lookups
      << ".has(listId); }\n";
  out << "std::vector<std::string> ExcelTables::Get" << name << "DataKeys() { return " << lookups << ".keys(); }\n";
  out << "LoadedTable& loaded" << row << "() { return " << lookups << "; }\n\n";

  out << "const MemberTable<" << row << ", TableItemBase> k" << row << " = {\n";
  for (const Column& column : table.columns)
    out << "    {\"" << column.name << "\", &" << row << "::" << column.name << "},\n";
  for (const ColumnFamily& family : table.families)
    for (const std::string& method : {family.name + "Count", "Get" + family.name + "ByIndex"})
      out << "    {\"" << method << "\", &" << row << "::" << method << "},\n";
  out << "};\n\n}  // namespace Ostra\n";
  return out.str();
}

std::string lookupsHeader(const std::vector<Table>& tables) {
  std::ostringstream out;
  out << kMade << "#pragma once\n\n#include <span>\n\n#include \"tables/Table.h\"\n\nnamespace Ostra {\n\n";
  out << "class LoadedTable;\n";
  for (const Table& table : tables) out << "struct " << table.name << "TableItem;\n";
  out << "\nusing TableGetter = LoadedTable& (*)();\n\n";
  out << "// The functions that ExcelData has for each table.\nclass ExcelTables {\npublic:\n";
  out << "  static std::span<const TableGetter> all();  // in the order in which they are loaded\n";
  for (const Table& table : tables) {
    const std::string row = table.name + "TableItem", name = table.name;
    out << "\n  static void Read" << row << "(const TableFile& file);\n";
    out << "  static Table<" << row << "> Get" << name << "Dic();\n";
    out << "  static const " << row << "* Get" << row << "(std::string_view listId);\n";
    out << "  static bool Has" << name << "ListID(std::string_view listId);\n";
    out << "  static std::vector<std::string> Get" << name << "DataKeys();\n";
  }
  out << "};\n\n}  // namespace Ostra\n";
  return out.str();
}

std::string lookupsSource(const std::vector<Table>& tables) {
  std::ostringstream out;
  out << kMade << "#include \"tables/ExcelTables.h\"\n\n#include \"tables/SchemaHash.h\"\n\n";
  out << "namespace Ostra {\n\n";
  for (const Table& table : tables) out << "LoadedTable& loaded" << table.name << "TableItem();\n";
  out << "\nstd::span<const TableGetter> ExcelTables::all() {\n  static constexpr TableGetter kAll[] = {\n";
  for (const Table& table : tables) out << "      loaded" << table.name << "TableItem,\n";
  out << "  };\n  return kAll;\n}\n\nsize_t schemaHash() { return " << hashOf(tables) << "u; }\n\n";
  out << "}  // namespace Ostra\n";
  return out.str();
}

// Leaves unchanged files alone, so that only the classes of changed tables are built again.
void write(const std::filesystem::path& file, const std::string& content) {
  std::ifstream old(file, std::ios::binary);
  if (old && std::string(std::istreambuf_iterator<char>(old), {}) == content) return;
  std::ofstream(file, std::ios::binary) << content;
}

}  // namespace

int main(int argc, char** argv) try {
  if (argc != 3) throw std::runtime_error("Usage: make_tables SCHEMA FOLDER");
  const std::vector<Table> tables = readSchema(argv[1]);
  const std::filesystem::path folder = argv[2];
  create_directories(folder);
  for (const Table& table : tables) {
    write(folder / (table.name + "TableItem.h"), rowHeader(table));
    write(folder / (table.name + "TableItem.cpp"), rowSource(table));
  }
  write(folder / "ExcelTables.h", lookupsHeader(tables));
  write(folder / "ExcelTables.cpp", lookupsSource(tables));
} catch (const std::exception& error) {
  std::cerr << error.what() << "\n";
  return 1;
}
