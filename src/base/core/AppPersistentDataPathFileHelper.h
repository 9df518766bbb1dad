#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "resources/Archive.h"
#include "world/Files.h"

namespace Ostra {

// Files in the folder that the client keeps over restarts. Paths are relative to it unless the name says otherwise; one
// that leads out of it is refused, since some come from downloaded lists. What fails throws.
class AppPersistentDataPathFileHelper {
public:
  static std::string BasePath();  // ends in "/"
  static std::string FullPath(const std::string& path);

  static bool ExistsDir(const std::string& path);
  static void CreateDir(const std::string& path);
  static void DeleteDir(const std::string& path, bool recursive);

  static bool ExistsFile(const std::string& path) { return ExistsFileByFullPath(FullPath(path)); }
  static bool ExistsFileByFullPath(const std::string& path);
  static std::optional<std::string> GetLocalFile(const std::string& path);  // none when there is no such file
  static std::shared_ptr<Archive> GetLocalAssetBundle(const std::string& path) {
    return GetLocalAssetBundleByFullPath(FullPath(path));
  }
  static std::shared_ptr<Archive> GetLocalAssetBundleByFullPath(const std::string& path);  // none when there is no file
  static void CreateLocalFile(const std::string& path, const std::string& bytes);
  static FileStream CreateLocalFile(const std::string& path);  // takes its place when the caller closes it
  static void DeleteFile(const std::string& path) { DeleteFileByFullPath(FullPath(path)); }
  static void DeleteFileByFullPath(const std::string& path);
  static int64_t GetLocalFileSize(const std::string& path) { return GetLocalFileSizeByFullPath(FullPath(path)); }
  static int64_t GetLocalFileSizeByFullPath(const std::string& path);
};

}  // namespace Ostra
