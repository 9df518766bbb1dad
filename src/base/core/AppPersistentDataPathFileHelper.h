#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "resources/Archive.h"
#include "world/Files.h"

namespace Ostra {

// Accesses files in the client's data folder. Paths are relative to that folder, except in functions with ByFullPath in
// their names. A relative path that leaves the folder throws, because some paths come from downloaded lists. Other
// failures throw, too.
class AppPersistentDataPathFileHelper {
public:
  static std::string BasePath();  // the full path of the data folder, with "/" at the end
  static std::string FullPath(const std::string& path);

  static bool ExistsDir(const std::string& path);
  static void CreateDir(const std::string& path);
  static void DeleteDir(const std::string& path, bool recursive);

  static bool ExistsFile(const std::string& path) { return ExistsFileByFullPath(FullPath(path)); }
  static bool ExistsFileByFullPath(const std::string& path);
  static std::optional<std::string> GetLocalFile(const std::string& path);  // none if the file doesn't exist
  static std::shared_ptr<Archive> GetLocalAssetBundle(const std::string& path) {
    return GetLocalAssetBundleByFullPath(FullPath(path));
  }
  // Opens an archive with assets. Returns null if the file doesn't exist.
  static std::shared_ptr<Archive> GetLocalAssetBundleByFullPath(const std::string& path);
  static void CreateLocalFile(const std::string& path, const std::string& bytes);
  // The file appears in the folder when the caller closes the stream.
  static FileStream CreateLocalFile(const std::string& path);
  static void DeleteFile(const std::string& path) { DeleteFileByFullPath(FullPath(path)); }
  static void DeleteFileByFullPath(const std::string& path);
  static int64_t GetLocalFileSize(const std::string& path) { return GetLocalFileSizeByFullPath(FullPath(path)); }
  static int64_t GetLocalFileSizeByFullPath(const std::string& path);
};

}  // namespace Ostra
