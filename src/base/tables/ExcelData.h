#pragma once

#include <memory>
#include <string>
#include <vector>

#include "tables/ExcelTables.h"
#include "values/OrderedMap.h"
#include "world/Global.h"

namespace Ostra {

using TableFiles = OrderedMap<std::string, TableFile>;  // by the table's name

// The tables that the script module brings along. It reads them itself.
class IHotScriptConfigManager {
public:
  virtual ~IHotScriptConfigManager() = default;
  virtual void Init() = 0;
  virtual std::vector<std::string> FileNames() const = 0;
  virtual void LoadAllLocalData(const TableFiles& files) = 0;  // on a worker; takes those that are its own
  virtual int32_t LoadCount() const = 0;                       // asked meanwhile on the main thread
  virtual void UnloadAllLocalData() = 0;
  virtual bool IsInit() const = 0;
};

// The configuration tables. Each offers five operations under its own name, here those of `hero`:
//
//   GetheroTableItem(id)  the row; an id without a row is reported and gives none
//   HasheroListID(id)     whether there is such a row; never reports
//   GetheroDic()          all rows, in the order of the file
//   GetheroDataKeys()     all ids, in the same order
//   ReadheroTableItem(f)  takes the rows from a file
//
// Rows are never changed, and stay valid when their table is loaded anew.
class ExcelData : public ExcelTables {
public:
  static ExcelData& Instance() { return service<ExcelData>(); }
  static Global<std::shared_ptr<IHotScriptConfigManager>> configManager;  // none while the module isn't loaded

  static void Init();  // once a login: settles which files are needed
  static const std::vector<std::string>& FileNames();
  static bool IsInit();

  // Reads the files, on any thread. A damaged one is reported and leaves its table as it was. Does nothing while the
  // tables of this login are loaded.
  static void LoadAllLocalData(const TableFiles& files);
  // The same for a login that may be over by then: its worker leaves the tables to the next one.
  static void loadFor(int32_t login, const TableFiles& files);
  static int32_t login();  // the one that is on; each unloading ends one
  static int32_t LoadCount();  // files read so far
  static bool IsLoadData();
  static void SetIsLoadData(bool isLoadData);

  static void UnloadAllLocalData();  // before the next login. The rows stay until that has loaded its own
};

}  // namespace Ostra
