#include "assets/GameVersionManager.h"

#include <algorithm>
#include <limits>
#include <set>
#include <string_view>
#include <utility>

#include "app/Preferences.h"
#include "assets/AssetLoadTypeManager.h"
#include "assets/Download.h"
#include "assets/DownloadAssetItem.h"
#include "assets/LoadAssetManager.h"
#include "core/AppPersistentDataPathFileHelper.h"
#include "core/CoolTimeManager.h"
#include "core/EventHelper.h"
#include "core/GameConfigManager.h"
#include "core/Md5Util.h"
#include "core/PersistentRoot.h"
#include "core/RunPlatformHelper.h"
#include "core/ThreadRun.h"
#include "core/UtilityPath.h"
#include "net/HttpMessage.h"
#include "net/ServerPath.h"
#include "tables/LanguageManager.h"
#include "world/Log.h"

namespace Ostra::GameVersion {

namespace {

using Files = AppPersistentDataPathFileHelper;

constexpr const char* kNeedCheck = "needCheckServerAssetList";
constexpr const char* kAssetsFolder = "gameassets";

template <class T>
T fromJson(const std::string& text, const std::string& what) {
  T record;
  ReadContext reading(what);
  TypeConverter<T>::read(parseJson(text, what), record, reading);
  return record;
}

// Returns the files in `named` that are up to date. `newList` contains the hashes of the newest files.
std::set<std::string> arrivedFiles(
    const std::vector<CopyFileItem>& named, const std::vector<AssetVersionData>& newList) {
  std::set<std::string> arrived;
  for (const CopyFileItem& item : named) arrived.insert(item.FilePath);
  std::map<std::string_view, std::string_view> md5s;
  for (const AssetVersionData& file : newList) md5s.emplace(file.FilePath, file.FileMD5);
  std::erase_if(arrived, [&](const std::string& path) {
    return !md5s.contains(path) || !AssetLoadTypeManager::isAssetPath(path) || !Files::ExistsFile(path) ||
           !GenUtil::Util::Md5Util::CheckMd5File(Files::FullPath(path), std::string(md5s[path]));
  });
  return arrived;
}

}  // namespace

GameVersionManager& GameVersionManager::Instance() { return service<GameVersionManager>(); }

GameVersionManager::GameVersionManager() {
  GameObject_DonotDestroyOnLoadScript::Instance().OnExit += {this, &GameVersionManager::stopDownloads};
  // Downloads use ThreadRun on other threads, but only the main thread can initialise it.
  ThreadRun::Initialize();
}
GameVersionManager::~GameVersionManager() = default;

std::set<std::string> GameVersionManager::unfinishedFiles() {
  std::set<std::string> paths;
  for (const CopyFileItem& item : jsonFileToObject<CopyFiles>(downFilesName).value_or(CopyFiles()).CopyFileItemList)
    paths.insert(item.FilePath);
  return paths;
}

// --- The version in use.

// Returns true from the offer of an update until its end, and after an updated file was deleted.
bool GameVersionManager::isUpdateUnfinished() { return Files::ExistsFile(downFilesName); }

// While an update is unfinished, the updated files may be a mixture of old and new ones, and the dialog that offers the
// update may be damaged. The files of the package always fit together.
LoadAssetMode GameVersionManager::startMode() const {
  const bool areUpdatesWhole = versionState_ == CheckVersionState::UseSandbox && !isUpdateUnfinished();
  return areUpdatesWhole ? LoadAssetMode::LocalAssetBundle : LoadAssetMode::PackageAssetBundle;
}

// Returns whether the client has started with the files of the package, although there are updated ones.
bool GameVersionManager::mustRestart() const {
  return LoadAssetManager::Instance().LoadMode() == LoadAssetMode::PackageAssetBundle &&
         !AssetLoadTypeManager::Instance().GetAssetLoadTypeDataList().empty();
}

void GameVersionManager::GetCurrentVersionState(const Callback<CheckVersionState>& onFinish) {
  loadLocalObjectForJson<VersionData>(
      UtilityPath::GetInterPath() + versionDataName,
      [this, onFinish](VersionData packaged) {
        appVersionData_ = std::move(packaged);
        sandboxVersionData_ = jsonFileToObject<VersionData>(versionDataName);
        versionState_ = !sandboxVersionData_ ? CheckVersionState::SandboxBeNull
                        : sandboxVersionData_->HotterVersion < appVersionData_.HotterVersion
                            ? CheckVersionState::AppBig
                            : CheckVersionState::UseSandbox;
        GameVersion = (versionState_ == CheckVersionState::UseSandbox ? *sandboxVersionData_ : appVersionData_).text();
        EventHelper::Do(onFinish, versionState_);
      },
      [this](const std::string& error) {
        Log::error("---check App Error  -----  :　{}", error);
        fail("UI_ServerErrorMessgae_01");
      });
}

void GameVersionManager::CheckAppVersionAndSandboxVersion(const std::string& channelID) {
  const VersionData& used = versionState_ == CheckVersionState::UseSandbox ? *sandboxVersionData_ : appVersionData_;
  downObjectForJson<ServerVersionData>(
      ServerPath::GetServerVersionData({channelID, used.text(), GameConfigManager::Platform}),
      [this](const ServerVersionData& answer) { handleServerVersion(answer); },
      [this](const std::string& error) {
        Log::error("---httpMessage Error  -----  :　{}", error);
        fail("UI_ServerErrorMessgae_01");
      });
}

void GameVersionManager::handleServerVersion(const ServerVersionData& answer) {
  const VersionCkeckVO& check = answer.cVersionCheckVO;
  *GameConfigManager::IsReviewStatus = check.audit == 2;
  if (check.audit == 2) return EventHelper::Do(OnReviewStatus);
  switch (check.result) {
    case 1:
    case 3:
    case 4: break;
    case 2: return EventHelper::Do(OnCoerceUpdate, check.url);
    case 5: return EventHelper::Do(OnCannotCheckAssetUpdate, check.message);
    default: Log::error("未处理的服务器返回 {}", check.result); return fail("UI_ServerErrorMessgae_03", {check.result});
  }
  serverVersionData_ = answer.versCode;
  currentServerDownloadPath_ = fmt::format("{}/{{0}}?assetVersion={}", answer.downUrl, answer.versCode.HotterVersion);
  if (versionState_ == CheckVersionState::UseSandbox)
    checkAssetUpdate();
  else
    adoptPackage();
}

// --- The updated files in the data folder, which is called the sandbox.

// Deletes the updated files. The version file is deleted first, and a new one is written last. So updated files without
// a version file are incomplete, and are never used.
void GameVersionManager::DeleteSandBoxAssets() {
  stopDownloads();
  needCheckServerAssetList(true);
  Files::DeleteFile(versionDataName);
  versionState_ = CheckVersionState::SandboxBeNull;
  sandboxAssetList_.reset();
  AssetLoadTypeManager::Instance().DeleteAssetLoadTypeDataList();
  Files::DeleteDir(kAssetsFolder, true);
  Files::DeleteDir(DownloadAssetItem::tempFilesFolder, true);
  Files::DeleteFile(versionManifestName);
  Files::DeleteFile(downFilesName);
}

// Deletes the updated files, so that the client uses the files of the installed package. Then checks whether these are
// up to date.
void GameVersionManager::adoptPackage() {
  try {
    DeleteSandBoxAssets();
    Files::CreateLocalFile(versionManifestName, "{}");
  } catch (const std::exception& error) {
    if (serverVersionData_.HotterVersion > appVersionData_.HotterVersion) throw;
    Log::error("The data folder can't be written, so the game uses the installed files: {}", error.what());
    return EventHelper::Do(OnFinish, UpdateFinishState::LoginGame);
  }
  loadLocalObjectForJson<VersionManifest>(
      UtilityPath::GetInterPath() + versionManifestName,
      [this](VersionManifest packaged) {
        if (!packaged.FilesData) return fail("UI_ServerErrorMessgae_02");
        objectToJsonFile(versionManifestName, packaged);
        objectToJsonFile(versionDataName, appVersionData_);
        sandboxAssetList_ = std::move(packaged);
        sandboxVersionData_ = appVersionData_;
        versionState_ = CheckVersionState::UseSandbox;
        GameVersion = sandboxVersionData_->text();
        checkAssetUpdate();
      },
      [this](const std::string& error) {
        Log::error("{}", error);
        fail("UI_ServerErrorMessgae_02");
      });
}

void GameVersionManager::RemoveSandboxAssetVersionData(const std::string& filePath) {
  if (!AssetLoadTypeManager::isAssetPath(filePath)) throw Error("'{}' isn't the path of an asset", filePath);
  needCheckServerAssetList(true);
  if (copyFiles_.CopyFileItemList.empty())
    // Reads the saved state of the update, if no check has read it yet.
    copyFiles_ = jsonFileToObject<CopyFiles>(downFilesName).value_or(copyFiles_);
  copyFiles_.expect({{filePath}});
  saveCopyFiles(downFilesName);
  if (!sandboxAssetList_) sandboxAssetList_ = jsonFileToObject<VersionManifest>(versionManifestName);
  if (sandboxAssetList_ && sandboxAssetList_->FilesData) {
    auto& files = *sandboxAssetList_->FilesData;
    const auto file = std::ranges::find(files, filePath, &AssetVersionData::FilePath);
    if (file != files.end()) files.erase(file);
  }
  Files::DeleteFile(filePath);
}

// --- Checking for updates.

void GameVersionManager::checkAssetUpdate() {
  const int32_t ours = sandboxVersionData_->HotterVersion, theirs = serverVersionData_.HotterVersion;
  // The server offers an older version than before, so it doesn't have the files that complete the update.
  if (ours > theirs && isUpdateUnfinished()) return adoptPackage();
  // true: the last update was completed, and no file was deleted since then
  const bool isSure = !needCheckServerAssetList() && !isUpdateUnfinished();
  if (ours > theirs || (ours == theirs && isSure)) return EventHelper::Do(OnFinish, UpdateFinishState::NoHotterUpdate);
  std::string address = currentServerDownloadPath_;
  address.replace(address.rfind("{0}"), 3, versionManifestName);
  downObjectForJson<VersionManifest>(
      address, [this](VersionManifest list) { hintHotter(std::move(list)); },
      [this](const std::string& error) {
        Log::error("{}", error);
        fail("UI_ServerErrorMessgae_06");
      });
}

void GameVersionManager::hintHotter(VersionManifest serverList) {
  if (!serverList.FilesData) {
    Log::error("App资源 VersionData.FilesData == null");
    return fail("UI_ServerErrorMessgae_04");
  }
  serverAssetList_ = std::move(serverList);
  if (!sandboxAssetList_) sandboxAssetList_ = jsonFileToObject<VersionManifest>(versionManifestName);
  const auto unfinished = jsonFileToObject<CopyFiles>(downFilesName);
  // A list is missing or damaged, so it isn't known which files the client has. Starts again with the files of the
  // installed package.
  if (!sandboxAssetList_ || !sandboxAssetList_->FilesData || (!unfinished && isUpdateUnfinished()))
    return adoptPackage();

  if (!unfinished) return offerUpdate({}, {});
  ThreadRun::RunAsync([this, items = unfinished->CopyFileItemList, now = *serverAssetList_.FilesData] {
    std::set<std::string> arrived;
    std::exception_ptr error;
    try {
      arrived = arrivedFiles(items, now);
    } catch (...) {
      error = std::current_exception();
    }
    ThreadRun::QueueOnMainThread([this, items, arrived, error] {
      reportFileErrors([&] {
        if (error) std::rethrow_exception(error);
        offerUpdate(items, arrived);
      });
    });
  });
}

// Finds out which files must be downloaded, and offers them to the player. If all files and the list of the current
// files are up to date, ends the check. `named`: the files in DownFiles.txt. `arrived`: those of them that are already
// up to date.
void GameVersionManager::offerUpdate(const std::vector<CopyFileItem>& named, const std::set<std::string>& arrived) {
  if (!sandboxAssetList_) return;  // the updated files were deleted meanwhile
  AssetLoadTypeManager& updated = AssetLoadTypeManager::Instance();
  const std::vector<AssetVersionData>& now = *serverAssetList_.FilesData;
  std::vector<AssetVersionData> before = *sandboxAssetList_->FilesData;
  const bool isListUpToDate = changedFiles(now, before).empty();

  std::set<std::string_view> unsure;  // files that the interrupted update may have replaced
  for (const CopyFileItem& item : named)
    if (updated.isUpdated(item.FilePath)) unsure.insert(item.FilePath);
  std::erase_if(before, [&](const AssetVersionData& file) { return unsure.contains(file.FilePath); });
  std::vector<AssetVersionData> remaining = changedFiles(now, before);
  std::erase_if(remaining, [&](const AssetVersionData& file) { return arrived.contains(file.FilePath); });
  updated.AddAssetLoadTypeItems({arrived.begin(), arrived.end()});
  if (isListUpToDate && remaining.empty()) {
    files_.clear();  // nothing was downloaded
    return assetUpdateFinish(mustRestart() ? UpdateFinishState::AnewStart : UpdateFinishState::NoHotterUpdate);
  }

  copyFiles_ = {serverVersionData_.GameVersion, serverVersionData_.HotterVersion, named};
  for (CopyFileItem& item : copyFiles_.CopyFileItemList)
    item.Status = arrived.contains(item.FilePath) ? CopyFileStatus::Copy : CopyFileStatus::None;
  nowDownSize_ = sumDownSize_ = 0;
  for (const AssetVersionData& file : remaining)
    sumDownSize_ += std::clamp<int64_t>(file.FileSize, 0, std::numeric_limits<int64_t>::max() - sumDownSize_);
  // Saved before the question: if the last update has damaged its dialog, the next start asks with the installed files.
  copyFiles_.expect(remaining);
  saveCopyFiles(downFilesName);
  EventHelper::Do(OnNeedAssetUpdate, sumDownSize_, remaining);
}

// --- Downloading.

void GameVersionManager::StartDownloadAssets(const std::vector<AssetVersionData>& files) {
  stopDownloads();
  files_ = files;
  next_ = 0;
  nowDownSize_ = 0;
  reportFileErrors([&] {
    copyFiles_.expect(files_);
    // The list of files is saved before the downloads start, so that the next check examines these files after any
    // interruption.
    saveCopyFiles(downFilesName);
    downloadAssets();
  });
}

void GameVersionManager::downloadAssets() {
  for (; running_.size() < maxDownloadCount && next_ < files_.size(); ++next_) {
    const AssetVersionData& file = files_[next_];
    const auto item = std::make_shared<DownloadAssetItem>(currentServerDownloadPath_, file);
    item->OnDownload = [this](int64_t bytes) { handleDownload(bytes); };
    item->OnDownloadFinished = [this](DownloadAssetItem& ended) { handleDownloadFinished(ended); };
    item->OnError = [this](DownloadAssetItem& ended, const std::string& text) { handleDownloadError(ended, text); };
    running_.push_back(item);
    item->Download();
  }
  if (running_.empty()) assetUpdateFinish(UpdateFinishState::AnewStart);
}

// Cancels all downloads. Also called when the game ends.
void GameVersionManager::stopDownloads() {
  for (const auto& item : std::exchange(running_, {})) item->Dispose();
}

// Called on any thread, many times per frame. So it schedules only one event per frame.
void GameVersionManager::handleDownload(int64_t bytes) {
  nowDownSize_ += bytes;
  if (isTelling_.exchange(true)) return;
  ThreadRun::QueueOnMainThread([this] {
    isTelling_ = false;
    EventHelper::Do(OnUpdateAssetsSize, nowDownSize_.load(), sumDownSize_);
  });
}

void GameVersionManager::handleDownloadFinished(DownloadAssetItem& item) {
  if (removeDownload(item)) downloadAssets();
}

void GameVersionManager::handleDownloadError(DownloadAssetItem& item, const std::string& text) {
  if (!removeDownload(item)) return;  // the downloads were already stopped
  item.Dispose();
  stopDownloads();
  EventHelper::Do(OnError, text);
}

// Removes a download from the list of running downloads. Returns false if it was already removed.
bool GameVersionManager::removeDownload(const DownloadAssetItem& item) {
  return std::erase_if(running_, [&](const auto& each) { return each.get() == &item; }) > 0;
}

void GameVersionManager::saveCopyFiles(const std::string& fileName) { objectToJsonFile(fileName, copyFiles_); }

// Saves the result of an update. The version is written last. If the client crashes before that, the next check for
// updates finishes the update.
void GameVersionManager::assetUpdateFinish(UpdateFinishState state) {
  try {
    AssetLoadTypeManager& updated = AssetLoadTypeManager::Instance();
    // If this list were missing, the next start would also use the files that a withdrawn update has left.
    updated.SaveAssetLoadTypeData();
    if (state == UpdateFinishState::AnewStart) {
      std::vector<std::string> paths;
      for (const AssetVersionData& file : files_) paths.push_back(file.FilePath);
      updated.AddAssetLoadTypeItems(paths);
      objectToJsonFile(versionManifestName, serverAssetList_);
      sandboxAssetList_ = serverAssetList_;
      LoadAssetManager::Instance().RetryScripts();
    }
    objectToJsonFile(versionDataName, serverVersionData_);
    sandboxVersionData_ = serverVersionData_;
    Files::DeleteDir(DownloadAssetItem::tempFilesFolder, true);
    Files::DeleteFile(downFilesName);
    copyFiles_ = {};
  } catch (const std::exception& error) {
    Log::error("The update can't be finished: {}", error.what());
    // This error matters only if the update has replaced files.
    if (state == UpdateFinishState::AnewStart) return fail("UI_ServerErrorMessgae_05");
  }
  CoolTimeManager::Instance().AddCoolTimeEvent(0, [this, state] {
    needCheckServerAssetList(false);
    GameVersion = sandboxVersionData_->text();
    EventHelper::Do(OnFinish, state);
  });
}

// --- Records and settings.

template <class T>
std::optional<T> GameVersionManager::jsonFileToObject(const std::string& path) {
  try {
    const auto text = Files::GetLocalFile(path);
    if (!text) return std::nullopt;
    return fromJson<T>(*text, path);
  } catch (const std::exception& error) {
    Log::error("{}", error.what());  // a damaged file counts as missing
    return std::nullopt;
  }
}

template <class T>
void GameVersionManager::objectToJsonFile(const std::string& path, const T& record) {
  Files::CreateLocalFile(path, writeJson(TypeConverter<T>::write(record)));
}

template <class T>
void GameVersionManager::loadLocalObjectForJson(
    const std::string& address, const std::function<void(T)>& onFinished, const OnFailed& onError) {
  const auto read = [=, this](const std::string& text) {
    std::optional<T> record;
    try {
      record = fromJson<T>(text, address);
    } catch (const std::exception& error) {
      return onError(fmt::format("文件读取错误:{}", error.what()));
    }
    reportFileErrors([&] { onFinished(std::move(*record)); });
  };
  if (RunPlatformHelper::IsAndroid()) {  // on Android, the package is a single file
    Download::Instance().DownFile(address, [read](const DownloadResult& fetch) { read(fetch.bytes); }, onError);
    return;
  }
  const std::string path = UtilityPath::GetDir(address);
  const auto text = readFile(path);
  if (text)
    read(*text);
  else
    onError(fmt::format("文件未找到:{}", path));
}

template <class T>
void GameVersionManager::downObjectForJson(
    const std::string& address, const std::function<void(T)>& onFinished, const OnFailed& onError) {
  HttpMessage::RequestHttp(
      address, HttpMethods::Get, "",
      [=, this](const std::string& text) {
        std::optional<T> record;
        try {
          record = fromJson<T>(text, shownAddress(address));
        } catch (const std::exception& error) {
          return onError(error.what());
        }
        reportFileErrors([&] { onFinished(std::move(*record)); });
      },
      [=](HttpMessage& message) { onError(message.RequestContext()->ErrorText()); });
}

// The setting is saved at once. If it were lost, the next check wouldn't look for missing files.
void GameVersionManager::needCheckServerAssetList(bool value) {
  if (needCheckServerAssetList() == value) return;
  service<Preferences>().setInt(kNeedCheck, value);
  service<Preferences>().save();
}

bool GameVersionManager::needCheckServerAssetList() const { return service<Preferences>().getInt(kNeedCheck) != 0; }

void GameVersionManager::updateGameVersionText(const std::string& gameVersion, int32_t hotterVersion) {
  GameVersion = VersionData{gameVersion, hotterVersion}.text();
}

void GameVersionManager::fail(const char* textId, const ValueList& arguments) {
  EventHelper::Do(OnError, LanguageManager::GetLanguageFirstText(textId, arguments));
}

// Runs a function that reads or writes files, and reports its exceptions to the player.
void GameVersionManager::reportFileErrors(const std::function<void()>& work) {
  try {
    work();
  } catch (const std::exception& error) {
    Log::error("The update of the game's files failed: {}", error.what());
    fail("UI_Dialog_Update_8");
  }
}

const EnumTable<UpdateFinishState> kUpdateFinishState =
    Members<UpdateFinishState::LoginGame, UpdateFinishState::AnewStart, UpdateFinishState::NoHotterUpdate>{};
const MemberTable<GameVersionManager> kGameVersionManager =
    Members<&GameVersionManager::Instance, &GameVersionManager::GameVersion, &GameVersionManager::DeleteSandBoxAssets,
        &GameVersionManager::RemoveSandboxAssetVersionData, &GameVersionManager::updateGameVersionText>{};

}  // namespace Ostra::GameVersion
