#pragma once

#include <functional>
#include <string>

#include "core/Progress.h"
#include "tables/TableRows.h"

namespace Ostra {

// Loads all tables on a worker. It always ends: what is missing or damaged is reported, and the rest is there.
class ProgressItem_LoadAllExcelData : public Progress::ProgressItemBase {
public:
  // Gives the file of a table by its name, or none.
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
