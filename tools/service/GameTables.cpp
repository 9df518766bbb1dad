#include "GameTables.h"

#include <map>

#include "../pack/Packing.h"
#include "rules/Ground.h"
#include "values/Error.h"
#include "values/Json.h"

namespace Ostra {

constexpr const char* kGround = "map_grid_01";

struct GameTables::Cache {
  Json ground;
  std::map<std::string, TableFile> files;
  std::map<std::string, TableRows> tables;
};

GameTables::GameTables(const std::filesystem::path& content) : content(content), cache_(std::make_unique<Cache>()) {
  Packing packing{content};
  packTables(packing);
  packMaps(packing);
  if (!packing.faults.empty()) throw Error("The tables in {} have an error: {}", content.string(), packing.faults[0]);
  for (auto& [place, bytes] : packing.files)
    if (place.filename() == std::string(kGround) + ".json") cache_->ground = parseJson(bytes, kGround);
  for (auto& [place, bytes] : packing.files)
    cache_->files[place.stem()] = std::make_shared<const std::string>(std::move(bytes));
}

GameTables::~GameTables() = default;

bool GameTables::isOpenGround(int32_t x, int32_t y, int32_t width, int32_t height) const {
  constexpr int kOpen = 0;
  const auto rows = cache_->ground.at("Height").to_number<int32_t>(),
             columns = cache_->ground.at("Width").to_number<int32_t>();
  return rules::isLevelGround(x, y, width, height, [&](int32_t row, int32_t column) -> rules::TerrainCell {
    if (row < 0 || column < 0 || row >= rows || column >= columns) return {};
    const Json& cell = cache_->ground.at("MapGrids").at(static_cast<size_t>(row * columns + column));
    return {cell.at("MapGridType") == kOpen, cell.at("MapGridAltitude").to_number<int32_t>()};
  });
}

const TableRows* GameTables::rows(const TableDescription& table) const {
  const auto found = cache_->tables.find(table.name);
  if (found != cache_->tables.end()) return &found->second;
  return &cache_->tables.try_emplace(table.name, table, cache_->files.at(table.name)).first->second;
}

}  // namespace Ostra
