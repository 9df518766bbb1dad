#pragma once

#include <string>
#include <vector>

#include "objects/Component.h"
#include "world/Global.h"

namespace Ostra {

// The older way to fetch a file: at once, while the caller waits.
class LoadCache : public Component {
public:
  static Global<std::vector<std::string>> CacheList;

  LoadCache();
  std::string resourceVersionName;  // the file that holds the version
  int fileCount = 1;

  bool CheckResourceVesion(const std::string& version) const;  // it says exactly this

  // Into a full path. What hasn't this MD5 replaces nothing, and false tells of any failure.
  static bool DownloadFile(const std::string& address, const std::string& path, const std::string& md5);
  static std::string GetMD5HashFromFile(const std::string& path);  // in small letters
  static std::string FileToString(const std::string& path);        // empty when it can't be read
  static bool IsExistFile(const std::string& path);
  static bool IsExistDirectory(const std::string& path);
  static void CreateDirectory(const std::string& path);
};

}  // namespace Ostra
