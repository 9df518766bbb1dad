#pragma once

#include <atomic>
#include <cstdint>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "core/CoolTimeManager.h"
#include "core/Singletons.h"
#include "reflection/Type.h"

namespace Ostra::LocalData {

// The kinds of records. The names are also the names of folders.
enum class LocalDataType {
  HeroAutoSkill2,       // whether heroes cast their skills automatically
  GetNewStatus,         // the things that have a "new" badge
  EditModelState,       // the city layouts that are being edited
  ReadNotice,           // the notices that the player has read
  CurOpenBanque,        // not used
  PlayerActivityRedHit  // the known activities; no screen reads them
};

// Identifies a record that LocalDataManager stores.
struct LocalDataParam {
  int64_t UserID = 0;
  LocalDataType DataType = {};
  std::string FileName;  // name of the record's file; empty: the name of the data type
};

// Base of all records. The fields in the table of a record's class (see MemberTable) are saved.
struct LocalDataItem {
  virtual ~LocalDataItem() = default;
  LocalDataParam Param;
};

// Stores small records for each user on this device, one JSON file per record. A record is read at the first access.
// Changes are written together on another thread, a few seconds after the first change.
class LocalDataManager : public Singleton<LocalDataManager>, public CallbackReceiver {
public:
  LocalDataManager();
  ~LocalDataManager();  // writes unsaved changes

  // Returns null if the user has no such record. A damaged file throws at the first access and counts as missing
  // afterwards.
  template <class T>
  std::shared_ptr<T> GetLocalData(const LocalDataParam& key) {
    const std::shared_ptr<LocalDataItem> record = get(key, &read<T>);
    auto typed = std::dynamic_pointer_cast<T>(record);
    if (record && !typed) throwWrongType(*record, typeOf<T>());
    return typed;
  }
  // Adds the record or marks it as changed, so that it is saved soon. Call this again after each later change.
  void SetLocalData(const std::shared_ptr<LocalDataItem>& record);

  void SaveNow();                // returns when everything has been written
  void ClearAllLocalDataItem();  // forgets all records, including unsaved changes
  void DeleteAllLocalData();     // deletes the records and files of all users

private:
  struct LocalDataItemInfo {
    std::shared_ptr<LocalDataItem> Data;  // the record; null: its file is missing or damaged
    bool isChanged = false;
  };
  struct UnsavedFile {
    std::string file, text;
  };

  template <class T>
  static std::shared_ptr<LocalDataItem> read(const Json& from, ReadContext& reading) {
    const auto record = std::make_shared<T>();
    typeOf<T>().read(from, record.get(), reading);
    return record;
  }
  std::shared_ptr<LocalDataItem> get(const LocalDataParam& key, decltype(&read<LocalDataItem>) read);
  [[noreturn]] static void throwWrongType(const LocalDataItem& record, const Type& wanted);

  void startTimer();
  void stopTimer();
  void handleOnSaveLocal();
  std::vector<UnsavedFile> takeUnsavedFiles();
  static void write(const std::vector<UnsavedFile>& changes);
  void waitForSaving();

  std::map<std::string, LocalDataItemInfo> localDataItemDic_;  // the records by the paths of their files
  std::shared_ptr<CoolTimeInfo> waitToSaveLocalCoolTime_;
  std::thread savingThread_;
  std::atomic<bool> isSaveing_ = false;
  std::set<std::string> filesOfLastSave_;  // files that the last save writes; it may still be running
};

}  // namespace Ostra::LocalData
