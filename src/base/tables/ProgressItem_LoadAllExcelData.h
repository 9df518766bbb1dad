#pragma once

#include <functional>
#include <string>

#include "core/Progress.h"
#include "tables/TableRows.h"

namespace Ostra {

// Loads all tables on a worker. It always finishes: missing or damaged tables are reported, and the others are
// available.
class ProgressItem_LoadAllExcelData : public Progress::ProgressItemBase {
public:
  // Returns the file of a table by name; null if there is none.
  using GetFile = std::function<TableFile(const std::string& name)>;
  explicit ProgressItem_LoadAllExcelData(GetFile getFile) : getFile_(std::move(getFile)) {}

protected:
  void start() override;
  void work() override;

private:
  void finish(const std::string& faults);

  GetFile getFile_;
};

}  // namespace Ostra
