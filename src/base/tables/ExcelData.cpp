#include "tables/ExcelData.h"

#include <atomic>

#include "core/EventHelper.h"
#include "tables/ExcelDataHelper.h"
#include "tables/LoadedTable.h"

namespace Ostra {

namespace {

struct State {
  std::vector<std::string> fileNames;
  bool isInit = false;
  std::atomic<int32_t> loadCount = 0;
  std::atomic<bool> isLoadData = false;
};

State& state() { return service<State>(); }

}  // namespace

Global<std::shared_ptr<IHotScriptConfigManager>> ExcelData::configManager;

void ExcelData::Init() {
  if (state().isInit) return;
  state().isInit = true;
  std::vector<std::string>& names = state().fileNames;
  names.clear();
  for (const TableGetter table : all()) names.push_back(table().name());
  if (const auto module = *configManager) {
    module->Init();
    for (std::string& name : module->FileNames()) names.push_back(std::move(name));
  }
}

const void* rowOfTable(const Type& rowType, std::string_view listId) {
  const auto table =
      std::ranges::find_if(ExcelTables::all(), [&](TableGetter each) { return &each().rowType() == &rowType; });
  const TableRows* const rows = table == ExcelTables::all().end() ? nullptr : (*table)().rows();
  const std::byte* const row = rows ? rows->find(listId) : nullptr;
  if (!row) throw Error("No table has a {} '{}'", rowType.name(), listId);
  return row;
}

const std::vector<std::string>& ExcelData::FileNames() { return state().fileNames; }
bool ExcelData::IsInit() { return state().isInit; }

void ExcelData::LoadAllLocalData(const TableFiles& files) {
  if (IsLoadData()) return;
  state().loadCount = 0;
  for (const auto& [name, file] : files) {
    const auto table = std::ranges::find_if(all(), [&](TableGetter t) { return name == t().name(); });
    if (table == all().end()) continue;  // the module's
    try {
      (*table)().read(file);
    } catch (const std::exception& error) {
      Log::exception(fmt::format("Reading the table {}", name), error);
    }
    ++state().loadCount;
  }
  if (const auto module = *configManager) {
    try {
      module->LoadAllLocalData(files);
    } catch (...) {
      Log::currentException("Reading the tables of the script module");
    }
  }
  SetIsLoadData(true);
}

int32_t ExcelData::LoadCount() {
  const auto module = *configManager;
  return state().loadCount + (module ? module->LoadCount() : 0);
}

bool ExcelData::IsLoadData() { return state().isLoadData; }
void ExcelData::SetIsLoadData(bool isLoadData) { state().isLoadData = isLoadData; }

void ExcelData::UnloadAllLocalData() {
  state().isInit = false;
  SetIsLoadData(false);
  ExcelDataHelper::Clear();
  if (const auto module = *configManager) module->UnloadAllLocalData();
}

}  // namespace Ostra
