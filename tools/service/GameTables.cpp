#include "GameTables.h"

#include <map>

#include "../pack/Packing.h"
#include "rules/Ground.h"
#include "values/Error.h"
#include "values/Json.h"

namespace Ostra {

constexpr const char* kGround = "map_grid_01";

struct GameTables::Kept {
  Json ground;
  std::map<std::string, TableFile> files;
  std::map<std::string, TableRows> tables;
};

GameTables::GameTables(const std::filesystem::path& content) : content(content), kept_(std::make_unique<Kept>()) {
  Packing packing{content};
  packTables(packing);
  packMaps(packing);
  if (!packing.faults.empty()) throw Error("The tables in {} have an error: {}", content.string(), packing.faults[0]);
  for (auto& [place, bytes] : packing.files)
    if (place.filename() == std::string(kGround) + ".json") kept_->ground = parseJson(bytes, kGround);
  for (auto& [place, bytes] : packing.files)
    kept_->files[place.stem()] = std::make_shared<const std::string>(std::move(bytes));
}

GameTables::~GameTables() = default;

bool GameTables::isOpenGround(int32_t x, int32_t y, int32_t width, int32_t height) const {
  constexpr int kOpen = 0;
  const auto rows = kept_->ground.at("Height").to_number<int32_t>(),
             columns = kept_->ground.at("Width").to_number<int32_t>();
  return rules::isLevelGround(x, y, width, height, [&](int32_t row, int32_t column) -> rules::Cell {
    if (row < 0 || column < 0 || row >= rows || column >= columns) return {};
    const Json& cell = kept_->ground.at("MapGrids").at(static_cast<size_t>(row * columns + column));
    return {cell.at("MapGridType") == kOpen, cell.at("MapGridAltitude").to_number<int32_t>()};
  });
}

const TableRows* GameTables::rows(const TableClass& table) const {
  const auto found = kept_->tables.find(table.name);
  if (found != kept_->tables.end()) return &found->second;
  return &kept_->tables.try_emplace(table.name, table, kept_->files.at(table.name)).first->second;
}

}  // namespace Ostra
