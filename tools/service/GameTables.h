#pragma once

#include <filesystem>
#include <memory>

#include "tables/TableSource.h"

namespace Ostra {

// The configuration tables that the client plays with, and the ground of its cities, for a program without a world.
class GameTables : public TableSource {
public:
  explicit GameTables(const std::filesystem::path& content);  // throws when a table has a fault
  ~GameTables() override;

  const std::filesystem::path content;                                           // the folder that they come from
  bool isOpenGround(int32_t x, int32_t y, int32_t width, int32_t height) const;  // where one may build

private:
  struct Kept;
  const TableRows* rows(const TableClass& table) const override;  // read when they are asked for first

  std::unique_ptr<Kept> kept_;
};

}  // namespace Ostra
