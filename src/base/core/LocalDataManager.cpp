#include "core/LocalDataManager.h"

#include "app/Platform.h"
#include "core/AppPersistentDataPathFileHelper.h"
#include "core/EventHelper.h"
#include "core/Reflection.h"

namespace Ostra::LocalData {

namespace {

constexpr const char* kRootDirName = "LocalData";
constexpr float kWaitTime = 5;  // seconds from the first change to the next save

std::string getFilePath(const LocalDataParam& key) {
  const std::string type = EnumHelper::GetName(key.DataType);
  if (type.empty()) throw Error("There is no local data type {}", static_cast<int>(key.DataType));
  // Scripts can choose the file name, and it must not lead to another folder.
  if (key.FileName.find_first_of("/\\") != std::string::npos)
    throw Error("A local record can't be named '{}'", key.FileName);
  return fmt::format("{}/{}/{}/{}.json", kRootDirName, key.UserID, type, key.FileName.empty() ? type : key.FileName);
}

std::string toJsonText(const LocalDataItem& record) {
  const Type* type = Type::named(readableTypeName(typeid(record)));
  if (!type) throw Error("{} can't be saved, because it has no MemberTable", readableTypeName(typeid(record)));
  return writeJson(type->write(dynamic_cast<const void*>(&record)), {.ascii = true});
}

// Without a data folder, records are only kept in memory.
bool hasDataFolder() { return !service<Platform>().dataFolder.empty(); }

}  // namespace

// Creates the services that the destructor needs for the last save. Services are destroyed in reverse order of their
// creation, so these services still exist at that time.
LocalDataManager::LocalDataManager() {
  CoolTimeManager::Instance();
  service<Platform>();
}

LocalDataManager::~LocalDataManager() { SaveNow(); }

std::shared_ptr<LocalDataItem> LocalDataManager::get(
    const LocalDataParam& key, decltype(&LocalDataManager::read<LocalDataItem>) read) {
  const std::string path = getFilePath(key);
  const auto [entry, isNew] = localDataItemDic_.try_emplace(path);
  if (!isNew || !hasDataFolder()) return entry->second.Data;

  if (filesOfLastSave_.contains(AppPersistentDataPathFileHelper::FullPath(path)))
    waitForSaving();  // the file may not contain the last changes yet
  const auto text = AppPersistentDataPathFileHelper::GetLocalFile(path);
  if (!text) return nullptr;
  const Json json = parseJson(*text, path);
  if (!json.is_object()) throw Error("The file {} must contain a JSON object", path);
  ReadContext reading(path);
  const std::shared_ptr<LocalDataItem> record = read(json, reading);
  record->Param = key;  // the user and the file name in a saved record can be wrong
  return entry->second.Data = record;
}

void LocalDataManager::throwWrongType(const LocalDataItem& record, const Type& wanted) {
  throw Error(
      "The record {} is a {}, not a {}", getFilePath(record.Param), readableTypeName(typeid(record)), wanted.name());
}

void LocalDataManager::SetLocalData(const std::shared_ptr<LocalDataItem>& record) {
  localDataItemDic_[getFilePath(record->Param)] = {record, true};
  if (!waitToSaveLocalCoolTime_ && hasDataFolder()) startTimer();
}

void LocalDataManager::startTimer() {
  waitToSaveLocalCoolTime_ =
      CoolTimeManager::Instance().AddCoolTimeEvent(kWaitTime, Callback<>(this, &LocalDataManager::handleOnSaveLocal));
}

void LocalDataManager::stopTimer() {
  CoolTimeManager::Instance().RemoveCoolTimeEvent(std::exchange(waitToSaveLocalCoolTime_, nullptr));
}

void LocalDataManager::handleOnSaveLocal() {
  if (isSaveing_) return startTimer();
  waitToSaveLocalCoolTime_ = nullptr;
  waitForSaving();
  isSaveing_ = true;
  const std::vector<UnsavedFile> changes = takeUnsavedFiles();
  for (const UnsavedFile& change : changes) filesOfLastSave_.insert(change.file);
  const auto save = [this, changes] {
    write(changes);
    isSaveing_ = false;
  };
  try {
    savingThread_ = std::thread(save);
  } catch (const std::system_error&) {
    save();  // if no thread can be started, saves on this thread, so that no change is lost
  }
}

// Converts records to text on the main thread, so that their owners can continue to change them.
std::vector<LocalDataManager::UnsavedFile> LocalDataManager::takeUnsavedFiles() {
  std::vector<UnsavedFile> changes;
  for (auto& [path, info] : localDataItemDic_)
    if (std::exchange(info.isChanged, false))
      EventHelper::Do(
          [&] { changes.push_back({AppPersistentDataPathFileHelper::FullPath(path), toJsonText(*info.Data)}); });
  return changes;
}

// A failure is reported, and the record is written again after its next change. The other records are still written.
void LocalDataManager::write(const std::vector<UnsavedFile>& changes) {
  for (const UnsavedFile& change : changes) EventHelper::Do([&] { replaceFile(change.file, change.text); });
}

void LocalDataManager::waitForSaving() {
  if (savingThread_.joinable()) savingThread_.join();
  filesOfLastSave_.clear();
}

void LocalDataManager::SaveNow() {
  stopTimer();
  waitForSaving();
  if (hasDataFolder()) write(takeUnsavedFiles());
}

void LocalDataManager::ClearAllLocalDataItem() {
  stopTimer();
  localDataItemDic_.clear();
}

void LocalDataManager::DeleteAllLocalData() {
  ClearAllLocalDataItem();
  waitForSaving();  // else a running save would create files again
  if (hasDataFolder()) AppPersistentDataPathFileHelper::DeleteDir(kRootDirName, true);
}

const EnumTable<LocalDataType> kLocalDataType =
    Members<LocalDataType::HeroAutoSkill2, LocalDataType::GetNewStatus, LocalDataType::EditModelState,
        LocalDataType::ReadNotice, LocalDataType::CurOpenBanque, LocalDataType::PlayerActivityRedHit>{};

const MemberTable<LocalDataParam> kLocalDataParam =
    Members<&LocalDataParam::UserID, &LocalDataParam::DataType, &LocalDataParam::FileName>{};

const MemberTable<LocalDataItem> kLocalDataItem = Members<&LocalDataItem::Param>{};

}  // namespace Ostra::LocalData
