#pragma once

#include <string>

namespace Ostra {

// URLs of local files in the form that each platform needs.
class UtilityPath {
public:
  static constexpr const char* AssetDirRootName = "GameAssets";
  static constexpr const char* LanguageImageDirName = "_LanguageImage";

  static int Platform();                              // 1 iOS, 2 Android, 0 any other
  // Return the URL of the installed package's folder and of the data folder, with "/" at the end. Append the path of a
  // file to get the URL of that file.
  static std::string GetInterPath();
  static std::string GetExterPath();
  // Converts the URL of a local file to its path. On Android, this only works for files in the data folder.
  static std::string GetDir(const std::string& url);
  // Returns the folder for the translated images of a folder: Assets/GameAssets/UI becomes
  // Assets/GameAssets/_LanguageImage/UI.
  static std::string ConvertLanguageImageDir(std::string dirPath);
};

}  // namespace Ostra
