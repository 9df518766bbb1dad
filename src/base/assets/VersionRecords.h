#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Ostra::GameVersion {

// Which version a set of assets is: "VersionData.txt".
struct VersionData {
  std::string GameVersion;
  int32_t HotterVersion = 0;  // of the assets: the larger one is newer

  std::string text() const;  // "1.2.0(5)"
};

// One file of such a set. Its path is "gameassets/KIND/NAME", below the package or the data folder.
struct AssetVersionData {
  std::string FilePath;
  int64_t FileSize = 0;
  std::string FileMD5;
};

// All of them: "VersionManifest.txt".
struct VersionManifest {
  std::optional<std::vector<AssetVersionData>> FilesData;
};

// Those that the old list lacks or has with another content, in the order of the new one.
std::vector<AssetVersionData> changedFiles(
    const std::vector<AssetVersionData>& now, const std::vector<AssetVersionData>& before);

// How far a file of an update has come. None: the old one may have been replaced, by which content is not known.
enum class CopyFileStatus : int32_t { None, Copy, Finished };
struct CopyFileItem {
  std::string FilePath;
  CopyFileStatus Status = CopyFileStatus::None;
};

// An update in progress: "DownFiles.txt".
struct CopyFiles {
  std::string GameVersion;
  int32_t AssetVersion = 0;
  std::vector<CopyFileItem> CopyFileItemList;

  void expect(const std::vector<AssetVersionData>& files);  // that they will be replaced
};

// What the account centre answers.
struct VersionCkeckVO {
  int32_t result = 0;
  std::string url;    // of the store, when the whole game must be updated
  int32_t audit = 1;  // 2: this build is under review
  std::string message;
};
struct ServerVersionData {
  VersionCkeckVO cVersionCheckVO;
  std::string downUrl;
  VersionData versCode;
};

}  // namespace Ostra::GameVersion
