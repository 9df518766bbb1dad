#pragma once

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "assets/VersionRecords.h"
#include "values/Callback.h"
#include "values/Value.h"

namespace Ostra::GameVersion {

class DownloadAssetItem;

enum class CheckVersionState { SandboxBeNull, AppBig, UseSandbox };
enum class UpdateFinishState { LoginGame, AnewStart, NoHotterUpdate };

// Keeps the assets up to date. They came with the package; what changed since lies in the data folder, the sandbox,
// with a list of its own. The player may end the client at any moment: the next start finds either what there was or
// what came, and goes on from there.
//
//   GetCurrentVersionState          which of the two is in use
//   CheckAppVersionAndSandboxVersion  asks the server, and ends in one of the events below
//   StartDownloadAssets             when the player accepts what OnNeedAssetUpdate offered
class GameVersionManager : public Bindable {
public:
  static GameVersionManager& Instance();
  GameVersionManager();
  ~GameVersionManager();

  // Each has one handler, and is raised on the main thread.
  Callback<const std::string&> OnError;
  Callback<const std::string&> OnCannotCheckAssetUpdate;  // what the server says about it
  Callback<const std::string&> OnCoerceUpdate;            // where the whole game can be had anew
  Callback<int64_t, int64_t> OnUpdateAssetsSize;          // bytes received, and in all
  Callback<> OnReviewStatus;
  Callback<UpdateFinishState> OnFinish;
  Callback<int64_t, const std::vector<AssetVersionData>&> OnNeedAssetUpdate;  // bytes in all, and the files
  // For packages that unpack themselves: this one needn't.
  Callback<> OnDecompressFinish;
  Callback<int64_t, int64_t> OnDecompressSize, OnCopyAppAssetsSize;

  std::string GameVersion;  // in use: "1.2.0(5)". Empty until it is known.

  void GetCurrentVersionState(const Callback<CheckVersionState>& onFinish);
  void CheckAppVersionAndSandboxVersion(const std::string& channelID);
  void StartDownloadAssets(const std::vector<AssetVersionData>& files);

  void DeleteSandBoxAssets();
  void RemoveSandboxAssetVersionData(const std::string& filePath);  // the next check fetches it anew
  void saveCopyFiles(const std::string& fileName);                  // how far the update is
  void updateGameVersionText(const std::string& gameVersion, int32_t hotterVersion);
  static std::set<std::string> unfinishedFiles();  // that an update may have replaced which didn't come to its end

  // Compares all files with the server's at the next check, even when the versions are the same. Kept over restarts.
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

  void handleServerVersion(const ServerVersionData& answer);
  void adoptPackage();
  void checkAssetUpdate();
  void hintHotter(VersionManifest serverList);
  void offer(const std::vector<CopyFileItem>& named, const std::set<std::string>& arrived);
  void downloadAssets();
  void stopDownloads();
  void handleDownload(int64_t bytes);
  void handleDownloadFinished(DownloadAssetItem& item);
  void handleDownloadError(DownloadAssetItem& item, const std::string& text);
  bool forget(const DownloadAssetItem& item);
  void assetUpdateFinish(UpdateFinishState state);
  void fail(const char* textId, const ValueList& arguments = {});
  void guard(const std::function<void()>& work);

  CheckVersionState versionState_ = CheckVersionState::SandboxBeNull;
  VersionData appVersionData_, serverVersionData_;
  std::optional<VersionData> sandboxVersionData_;
  VersionManifest serverAssetList_;
  std::optional<VersionManifest> sandboxAssetList_;  // none until it was read
  std::string currentServerDownloadPath_;            // with {0} for a file's path

  std::vector<AssetVersionData> files_;  // to download
  size_t next_ = 0;
  std::vector<std::shared_ptr<DownloadAssetItem>> running_;
  int64_t sumDownSize_ = 0;
  std::atomic<int64_t> nowDownSize_ = 0;
  std::atomic<bool> isTelling_ = false;  // of the bytes, in the next frame

  CopyFiles copyFiles_;
};

}  // namespace Ostra::GameVersion
