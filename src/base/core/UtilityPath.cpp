#include "core/UtilityPath.h"

#include <fmt/format.h>

#include <cstring>

#include "app/Platform.h"
#include "core/RunPlatformHelper.h"
#include "world/Global.h"

namespace Ostra {

namespace {

// Patterns for the URLs of local files. {0} is replaced by the folder of the installed package or by the data folder.
struct LocalFileUrlFormats {
  const char* packaged;
  const char* dataFolder;
  const char* scheme;  // start of a URL, which GetDir removes
};

const LocalFileUrlFormats& localFileUrlFormats() {
  static constexpr LocalFileUrlFormats kAndroid = {"jar:file://{0}!/assets/", "jar:file:///{0}/", "jar:file:///"};
  static constexpr LocalFileUrlFormats kIos = {"file://{0}/", "file://{0}/", "file://"};
  static constexpr LocalFileUrlFormats kWindows = {"file:///{0}/", "file:///{0}/", "file:///"};
  return RunPlatformHelper::IsAndroid() ? kAndroid : RunPlatformHelper::IsIPhone() ? kIos : kWindows;
}

}  // namespace

int UtilityPath::Platform() { return RunPlatformHelper::IsIPhone() ? 1 : RunPlatformHelper::IsAndroid() ? 2 : 0; }

std::string UtilityPath::GetInterPath() {
  return fmt::format(fmt::runtime(localFileUrlFormats().packaged), service<Ostra::Platform>().packageFolder.string());
}

std::string UtilityPath::GetExterPath() {
  return fmt::format(fmt::runtime(localFileUrlFormats().dataFolder), service<Ostra::Platform>().dataFolder.string());
}

std::string UtilityPath::GetDir(const std::string& url) {
  return url.substr(std::min(url.size(), std::strlen(localFileUrlFormats().scheme)));
}

std::string UtilityPath::ConvertLanguageImageDir(std::string dirPath) {
  const size_t root = dirPath.find(AssetDirRootName);
  if (root == std::string::npos) return dirPath;
  return dirPath.insert(root + std::strlen(AssetDirRootName), std::string("/") + LanguageImageDirName);
}

}  // namespace Ostra
