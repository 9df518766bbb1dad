#include "assets/AssetPathManager.h"

#include "app/Platform.h"
#include "core/AppPersistentDataPathFileHelper.h"

namespace Ostra {

AssetPathManager& AssetPathManager::Instance() { return service<AssetPathManager>(); }

std::string AssetPathManager::rootPath(LoadAssetMode mode) const {
  switch (mode) {
    case LoadAssetMode::Editor: return "Assets/";
    case LoadAssetMode::PackageAssetBundle: return service<Platform>().packageFolder.string() + "/";
    case LoadAssetMode::LocalAssetBundle: return AppPersistentDataPathFileHelper::BasePath();
    default: return "";
  }
}

std::string AssetPathManager::GetAssetFilePath(AssetType kind, LoadAssetMode mode) const {
  switch (mode) {
    case LoadAssetMode::Editor: return rootPath(mode) + assetTypeInfo(kind).AssetPath() + GetAssetExtensionName(kind);
    case LoadAssetMode::Resource: return assetTypeInfo(kind).AssetPath();
    case LoadAssetMode::PackageAssetBundle:
    case LoadAssetMode::LocalAssetBundle: return rootPath(mode) + GetAssetPath(kind);
    default: return "";
  }
}

std::string AssetPathManager::CombineFilePath(const std::string& pattern, const std::string& name) const {
  const size_t place = pattern.rfind("{0}");
  return place == std::string::npos ? pattern : std::string(pattern).replace(place, 3, lowerCase(name));
}

}  // namespace Ostra
