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
#include "values/Type.h"

namespace Ostra::LocalData {

enum class LocalDataType {  // the names are those of folders
  HeroAutoSkill2,
  GetNewStatus,
  EditModelState,
  ReadNotice,
  CurOpenBanque,
  PlayerActivityRedHit
};

// What a record is found by.
struct LocalDataParam {
  int64_t UserID = 0;
  LocalDataType DataType = {};
  std::string FileName;  // empty: that of the data type
};

// Base of all records. Their described fields are what is kept.
struct LocalDataItem {
  virtual ~LocalDataItem() = default;
  LocalDataParam Param;
};

// Small records that each user has on this device, a JSON file each. A record is read when it is first asked for. What
// changes is written together, some seconds after the first change, without holding up the game.
class LocalDataManager : public Singleton<LocalDataManager>, public Bindable {
public:
  LocalDataManager();
  ~LocalDataManager();  // writes what still waits

  // None when the user has no such record. A damaged file throws, and counts as missing from then on.
  template <class T>
  std::shared_ptr<T> GetLocalData(const LocalDataParam& key) {
    const std::shared_ptr<LocalDataItem> record = get(key, &read<T>);
    auto typed = std::dynamic_pointer_cast<T>(record);
    if (record && !typed) throwWrongType(*record, typeOf<T>());
    return typed;
  }
  // Its owner may go on changing the record: it is written as it is then. Each later change needs a call of its own.
  void SetLocalData(const std::shared_ptr<LocalDataItem>& record);

  void SaveNow();                // returns when nothing waits any more
  void ClearAllLocalDataItem();  // forgets all records, unwritten changes too
  void DeleteAllLocalData();     // those on the disk as well, of all users

private:
  struct LocalDataItemInfo {
    std::shared_ptr<LocalDataItem> Data;  // none: there is no such file
    bool isChanged = false;
  };
  struct Change {
    std::string file, text;
  };

  template <class T>
  static std::shared_ptr<LocalDataItem> read(const Json& from, Reading& reading) {
    const auto record = std::make_shared<T>();
    typeOf<T>().read(from, record.get(), reading);
    return record;
  }
  std::shared_ptr<LocalDataItem> get(const LocalDataParam& key, decltype(&read<LocalDataItem>) read);
  [[noreturn]] static void throwWrongType(const LocalDataItem& record, const Type& wanted);

  void startTimer();
  void stopTimer();
  void handleOnSaveLocal();
  std::vector<Change> takeChanges();
  static void write(const std::vector<Change>& changes);
  void finishSaving();

  std::map<std::string, LocalDataItemInfo> localDataItemDic_;  // by path
  std::shared_ptr<CoolTimeInfo> waitToSaveLocalCoolTime_;
  std::thread saving_;
  std::atomic<bool> isSaveing_ = false;
  std::set<std::string> saved_;  // the files of the last save, which may still run
};

}  // namespace Ostra::LocalData
