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
// Rows never change and stay valid when their table is loaded again.
class ExcelData : public ExcelTables {
public:
  static ExcelData& Instance() { return service<ExcelData>(); }
  static Global<std::shared_ptr<IHotScriptConfigManager>> configManager;  // null until the script module is loaded

  static void Init();  // called once per login; determines which files are needed
  static const std::vector<std::string>& FileNames();
  static bool IsInit();

  // Reads the files. Can be called from any thread. A damaged file is reported, and its table keeps its rows. Does
  // nothing if the tables of this login are already loaded.
  static void LoadAllLocalData(const TableFiles& files);
  // Reads the files for the login with this number. If that login has ended meanwhile, the worker stops and leaves the
  // tables to the next login.
  static void loadFor(int32_t login, const TableFiles& files);
  static int32_t login();      // number of the current login; UnloadAllLocalData increases it
  static int32_t LoadCount();  // number of files that were read so far
  static bool IsLoadData();
  static void SetIsLoadData(bool isLoadData);

  // Call it at the end of a login, so that the next login loads the tables again. The old rows stay until then.
  static void UnloadAllLocalData();
};

}  // namespace Ostra
