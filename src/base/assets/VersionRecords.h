#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace Ostra::GameVersion {

// The version of a set of assets, saved as "VersionData.txt".
struct VersionData {
  std::string GameVersion;
  int32_t HotterVersion = 0;  // version of the assets; a larger number is newer

  std::string text() const;  // for example "1.2.0(5)"
};

// A file in a set of assets. Its path is "gameassets/KIND/NAME", relative to the package or the data folder.
struct AssetVersionData {
  std::string FilePath;
  int64_t FileSize = 0;
  std::string FileMD5;
};

// The list of all files in a set of assets, saved as "VersionManifest.txt".
struct VersionManifest {
  std::optional<std::vector<AssetVersionData>> FilesData;
};

// Returns the files that are missing in the old list or have another content, in the order of the new list.
std::vector<AssetVersionData> changedFiles(
    const std::vector<AssetVersionData>& now, const std::vector<AssetVersionData>& before);

// The progress of a file in an update. None: the update may already have replaced the old file, so it isn't known which
// content the file has. Copy: the new file is in its place. Finished isn't used.
enum class CopyFileStatus : int32_t { None, Copy, Finished };
struct CopyFileItem {
  std::string FilePath;
  CopyFileStatus Status = CopyFileStatus::None;
};

// The saved state of an asset update that is in progress. Its file is "DownFiles.txt".
struct CopyFiles {
  std::string GameVersion;
  int32_t AssetVersion = 0;
  std::vector<CopyFileItem> CopyFileItemList;

  void expect(const std::vector<AssetVersionData>& files);  // adds the files that the update will replace
};

// The account centre's answer to a version check.
struct VersionCkeckVO {
  int32_t result = 0;
  std::string url;    // URL of the store, if the whole game must be updated
  int32_t audit = 1;  // 2: this build is under review
  std::string message;
};
struct ServerVersionData {
  VersionCkeckVO cVersionCheckVO;
  std::string downUrl;
  VersionData versCode;
};

}  // namespace Ostra::GameVersion
