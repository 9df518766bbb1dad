#pragma once

#include <string>

namespace Ostra {

// URLs of local files in the form that each platform needs.
class UtilityPath {
public:
  static constexpr const char* AssetDirRootName = "GameAssets";
  static constexpr const char* LanguageImageDirName = "_LanguageImage";

  static int Platform();                              // 1 iOS, 2 Android, 0 any other
  static std::string GetInterPath();                  // start of the URLs of files in the installed package
  static std::string GetExterPath();                  // start of the URLs of files in the data folder
  static std::string GetDir(const std::string& url);  // returns the path that the URL of a local file contains
  // Returns the folder for the translated images of a folder: Assets/GameAssets/UI becomes
  // Assets/GameAssets/_LanguageImage/UI.
  static std::string ConvertLanguageImageDir(std::string dirPath);
};

}  // namespace Ostra
