#include "tables/ExcelData.h"

#include <atomic>
#include <mutex>

#include "core/EventHelper.h"
#include "tables/ExcelDataHelper.h"
#include "tables/LoadedTable.h"

namespace Ostra {

namespace {

struct LoadingState {
  std::vector<std::string> fileNames;
  bool isInit = false;
  std::atomic<int32_t> loadCount = 0;
  // Number of the current loading of the tables, and of the last one that was completed. After UnloadAllLocalData(), a
  // worker may still be reading tables for the previous loading.
  std::atomic<int32_t> login = 1, loadedFor = 0;
  std::mutex reading;  // locked while a table is read
};

LoadingState& state() { return service<LoadingState>(); }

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
  if (!row) throw Error("No table has a row of type {} with the id '{}'", rowType.name(), listId);
  return row;
}

const std::vector<std::string>& ExcelData::FileNames() { return state().fileNames; }
bool ExcelData::IsInit() { return state().isInit; }

int32_t ExcelData::login() { return state().login; }

void ExcelData::LoadAllLocalData(const TableFiles& files) { loadFor(login(), files); }

void ExcelData::loadFor(int32_t login, const TableFiles& files) {
  if (IsLoadData() || login != state().login) return;
  state().loadCount = 0;
  for (const auto& [name, file] : files) {
    const auto table = std::ranges::find_if(all(), [&](TableGetter t) { return name == t().name(); });
    if (table == all().end()) continue;  // the table belongs to the script module
    const std::scoped_lock lock(state().reading);
    if (login != state().login) return;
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
      if (login == state().login) Log::currentException("Reading the tables of the script module");
    }
  }
  const std::scoped_lock lock(state().reading);
  if (login == state().login) state().loadedFor = login;
}

int32_t ExcelData::LoadCount() {
  const auto module = *configManager;
  return state().loadCount + (module ? module->LoadCount() : 0);
}

bool ExcelData::IsLoadData() { return state().loadedFor == state().login; }
void ExcelData::SetIsLoadData(bool isLoadData) { state().loadedFor = isLoadData ? login() : 0; }

void ExcelData::UnloadAllLocalData() {
  state().isInit = false;
  ++state().login;
  ExcelDataHelper::Clear();
  if (const auto module = *configManager) module->UnloadAllLocalData();
}

}  // namespace Ostra
