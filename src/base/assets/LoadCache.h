#pragma once

#include <string>
#include <vector>

#include "objects/Component.h"
#include "world/Global.h"

namespace Ostra {

// An older class for downloads, which blocks the caller until the file has arrived. Nothing in the game uses it.
class LoadCache : public Component {
public:
  static Global<std::vector<std::string>> CacheList;

  LoadCache();
  std::string resourceVersionName;  // file that contains the version
  int fileCount = 1;

  // Whether the file `resourceVersionName` contains exactly this version.
  bool CheckResourceVesion(const std::string& version) const;

  // Downloads to a full path. Replaces the old file only if the MD5 hash matches. Returns false after any failure.
  static bool DownloadFile(const std::string& address, const std::string& path, const std::string& md5);
  // Returns the hash as hexadecimal digits in lower case.
  static std::string GetMD5HashFromFile(const std::string& path);
  static std::string FileToString(const std::string& path);  // returns an empty text if the file can't be read
  static bool IsExistFile(const std::string& path);
  static bool IsExistDirectory(const std::string& path);
  static void CreateDirectory(const std::string& path);
};

}  // namespace Ostra
