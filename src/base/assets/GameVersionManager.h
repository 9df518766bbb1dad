#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "assets/VersionRecords.h"
#include "core/GameConfigManager.h"
#include "values/Callback.h"
#include "values/Value.h"

namespace Ostra::GameVersion {

class DownloadAssetItem;

// The files that the client uses. SandboxBeNull: those of the installed package, because there are no updated files.
// AppBig: those of the package, because it is newer than the updated files. UseSandbox: the updated files.
enum class CheckVersionState { SandboxBeNull, AppBig, UseSandbox };

// The result of a check for updates. NoHotterUpdate: no update was needed. AnewStart: files were replaced, so the
// client must load them again. LoginGame: outdated files can't be deleted, so the client goes on with the files with
// which it has started.
enum class UpdateFinishState { LoginGame, AnewStart, NoHotterUpdate };

// Updates the assets. The original files are in the installed package. Updated files are in the data folder, which is
// called the sandbox and has its own list of files. The client can be stopped at any moment: each file is then either
// the old or the new one, and the next check for updates continues.
//
//   GetCurrentVersionState          finds out whether package or sandbox is in use
//   CheckAppVersionAndSandboxVersion  asks the server; the result is one of the events below
//   StartDownloadAssets             downloads what OnNeedAssetUpdate offered, after the player accepted
class GameVersionManager : public CallbackReceiver {
public:
  static GameVersionManager& Instance();
  GameVersionManager();
  ~GameVersionManager();

  // Each callback has one handler and is called on the main thread.
  Callback<const std::string&> OnError;
  Callback<const std::string&> OnCannotCheckAssetUpdate;  // receives the server's message
  Callback<const std::string&> OnCoerceUpdate;            // receives the URL of the store
  Callback<int64_t, int64_t> OnUpdateAssetsSize;          // received bytes and total bytes
  Callback<> OnReviewStatus;
  Callback<UpdateFinishState> OnFinish;
  Callback<int64_t, const std::vector<AssetVersionData>&> OnNeedAssetUpdate;  // total bytes and the files
  // For packages whose assets must be unpacked. This client's packages needn't be unpacked.
  Callback<> OnDecompressFinish;
  Callback<int64_t, int64_t> OnDecompressSize, OnCopyAppAssetsSize;

  std::string GameVersion;  // the version in use, e.g. "1.2.0(5)"; empty until it is known

  void GetCurrentVersionState(const Callback<CheckVersionState>& onFinish);
  // Returns where the client must load its assets from when it starts. Call it after GetCurrentVersionState.
  LoadAssetMode startMode() const;
  void CheckAppVersionAndSandboxVersion(const std::string& channelID);
  void StartDownloadAssets(const std::vector<AssetVersionData>& files);

  void DeleteSandBoxAssets();
  // Deletes an updated file. The next check for updates downloads it again.
  void RemoveSandboxAssetVersionData(const std::string& filePath);
  void saveCopyFiles(const std::string& fileName);                  // saves the progress of the update
  void updateGameVersionText(const std::string& gameVersion, int32_t hotterVersion);
  static std::set<std::string> unfinishedFiles();  // files that an unfinished update may have replaced

  // If this setting is true, the next check compares the client's list of files with the server's list, even if the
  // version is the same. The setting is stored on the device.
  bool needCheckServerAssetList() const;
  void needCheckServerAssetList(bool value);

private:
  static constexpr const char *versionDataName = "VersionData.txt", *versionManifestName = "VersionManifest.txt",
                              *downFilesName = "DownFiles.txt";
  static constexpr size_t maxDownloadCount = 10;

  using OnFailed = std::function<void(const std::string& error)>;
  template <class T>
  static std::optional<T> jsonFileToObject(const std::string& path);
  template <class T>
  static void objectToJsonFile(const std::string& path, const T& record);
  template <class T>
  void loadLocalObjectForJson(
      const std::string& address, const std::function<void(T)>& onFinished, const OnFailed& onError);
  template <class T>
  void downObjectForJson(const std::string& address, const std::function<void(T)>& onFinished, const OnFailed& onError);

  static bool isUpdateUnfinished();
  bool mustRestart() const;
  void handleServerVersion(const ServerVersionData& answer);
  void adoptPackage();
  void checkAssetUpdate();
  void hintHotter(VersionManifest serverList);
  void offerUpdate(const std::vector<CopyFileItem>& named, const std::set<std::string>& arrived);
  void downloadAssets();
  void stopDownloads();
  void handleDownload(int64_t bytes);
  void handleDownloadFinished(DownloadAssetItem& item);
  void handleDownloadError(DownloadAssetItem& item, const std::string& text);
  bool removeDownload(const DownloadAssetItem& item);
  void assetUpdateFinish(UpdateFinishState state);
  void fail(const char* textId, const ValueList& arguments = {});
  void reportFileErrors(const std::function<void()>& work);

  CheckVersionState versionState_ = CheckVersionState::SandboxBeNull;
  VersionData appVersionData_, serverVersionData_;
  std::optional<VersionData> sandboxVersionData_;
  VersionManifest serverAssetList_;
  std::optional<VersionManifest> sandboxAssetList_;  // list of the files that the client has now; none until it is read
  std::string currentServerDownloadPath_;            // address of the server's files; {0} stands for the path of a file

  std::vector<AssetVersionData> files_;  // files to download
  size_t next_ = 0;
  std::vector<std::shared_ptr<DownloadAssetItem>> running_;
  int64_t sumDownSize_ = 0;
  std::atomic<int64_t> nowDownSize_ = 0;
  std::atomic<bool> isTelling_ = false;  // OnUpdateAssetsSize is scheduled for the next frame

  CopyFiles copyFiles_;
};

}  // namespace Ostra::GameVersion
