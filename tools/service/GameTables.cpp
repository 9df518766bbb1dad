#include "GameTables.h"

#include <map>

#include "../pack/Packing.h"
#include "values/Error.h"

namespace Ostra {

struct GameTables::Kept {
  std::map<std::string, TableFile> files;
  std::map<std::string, TableRows> tables;
};

GameTables::GameTables(const std::filesystem::path& content) : kept_(std::make_unique<Kept>()) {
  Packing packing{content};
  packTables(packing);
  if (!packing.faults.empty()) throw Error("The tables of {} have a fault: {}", content.string(), packing.faults[0]);
  for (auto& [place, bytes] : packing.files)
    kept_->files[place.stem()] = std::make_shared<const std::string>(std::move(bytes));
}

GameTables::~GameTables() = default;

const TableRows* GameTables::rows(const TableClass& table) const {
  const auto found = kept_->tables.find(table.name);
  if (found != kept_->tables.end()) return &found->second;
  return &kept_->tables.try_emplace(table.name, table, kept_->files.at(table.name)).first->second;
}

}  // namespace Ostra
