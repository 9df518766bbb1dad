#pragma once

#include <filesystem>
#include <memory>

#include "tables/TableProvider.h"

namespace Ostra {

// The configuration tables and the ground of the player's city, for programs without a game world.
class GameTables : public TableProvider {
public:
  explicit GameTables(const std::filesystem::path& content);  // throws if a table or map is invalid
  ~GameTables() override;

  const std::filesystem::path content;  // the folder content/
  // True: the ground allows buildings in this area.
  bool isOpenGround(int32_t x, int32_t y, int32_t width, int32_t height) const;

private:
  struct Cache;
  const TableRows* rows(const TableDescription& table) const override;  // reads a table at its first use

  std::unique_ptr<Cache> cache_;
};

}  // namespace Ostra
