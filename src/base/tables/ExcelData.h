#pragma once

#include <memory>
#include <string>
#include <vector>

#include "tables/ExcelTables.h"
#include "values/OrderedMap.h"
#include "world/Global.h"

namespace Ostra {

using TableFiles = OrderedMap<std::string, TableFile>;  // files by the name of their table

// The configuration tables that only the script module uses. The module reads them itself.
class IHotScriptConfigManager {
public:
  virtual ~IHotScriptConfigManager() = default;
  virtual void Init() = 0;
  virtual std::vector<std::string> FileNames() const = 0;
  virtual void LoadAllLocalData(const TableFiles& files) = 0;  // called on a worker thread
  virtual int32_t LoadCount() const = 0;  // number of tables that were read so far; called on the main thread
  virtual void UnloadAllLocalData() = 0;
  virtual bool IsInit() const = 0;
};

// The configuration tables. There are five functions for each table, here those of `hero`:
//
//   GetheroTableItem(id)  returns the row; if there is none, reports that and returns null
//   HasheroListID(id)     returns whether there is such a row; never reports
//   GetheroDic()          returns all rows in the order of the file
//   GetheroDataKeys()     returns all ids in the same order
//   ReadheroTableItem(f)  reads the rows from a file
//
// Rows never change and stay valid when their table is loaded again. The tables are loaded before the first login, and
// again after the game has returned to its start scene, e.g. after an update. A logout that opens the login scene
// directly doesn't unload them.
class ExcelData : public ExcelTables {
public:
  static ExcelData& Instance() { return service<ExcelData>(); }
  static Global<std::shared_ptr<IHotScriptConfigManager>> configManager;  // null until the script module is loaded

  static void Init();  // called before the tables are loaded; determines which files are needed
  static const std::vector<std::string>& FileNames();
  static bool IsInit();

  // Reads the files. Can be called from any thread. A damaged file is reported, and its table keeps its rows. Does
  // nothing if the tables are already loaded.
  static void LoadAllLocalData(const TableFiles& files);
  // Reads the files like LoadAllLocalData, on a worker. `login` is the number that login() returned at the start. If
  // UnloadAllLocalData was called since then, the worker stops and leaves the tables to the next call.
  static void loadFor(int32_t login, const TableFiles& files);
  static int32_t login();      // how often the tables were unloaded, plus 1; not the number of the player's logins
  static int32_t LoadCount();  // number of files that were read so far
  static bool IsLoadData();
  static void SetIsLoadData(bool isLoadData);

  // Called when the game returns to its start scene, so that the tables are loaded again. The old rows stay until then.
  static void UnloadAllLocalData();
};

}  // namespace Ostra
