#pragma once

#include <string>

namespace Ostra {

// Addresses of files, as each platform writes them.
class UtilityPath {
public:
  static constexpr const char* AssetDirRootName = "GameAssets";
  static constexpr const char* LanguageImageDirName = "_LanguageImage";

  static int Platform();                              // 1 iOS, 2 Android, 0 any other
  static std::string GetInterPath();                  // before the files that came with the game
  static std::string GetExterPath();                  // before those that it keeps
  static std::string GetDir(const std::string& url);  // the path in such an address
  // Assets/GameAssets/UI becomes Assets/GameAssets/_LanguageImage/UI.
  static std::string ConvertLanguageImageDir(std::string dirPath);
};

}  // namespace Ostra
