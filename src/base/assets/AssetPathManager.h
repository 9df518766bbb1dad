#pragma once

#include <string>

#include "assets/AssetType.h"
#include "core/GameConfigManager.h"
#include "core/LetterCase.h"

namespace Ostra {

// Returns the paths of asset files. Each file is an archive without extension and with a lower-case path:
// "gameassets/unitmodel/unit_daodun" in the installed package, or in the data folder after an update.
class AssetPathManager {
public:
  static AssetPathManager& Instance();

  std::string rootPath(LoadAssetMode mode) const;
  // Returns a path that contains {0} instead of the file name. Empty for LoadAssetMode::None.
  std::string GetAssetFilePath(AssetType kind, LoadAssetMode mode) const;
  std::string GetAssetExtensionName(AssetType kind) const { return assetTypeInfo(kind).Extension; }
  std::string GetAssetPath(AssetType kind) const { return lowerCase(assetTypeInfo(kind).AssetPath()); }
  std::string CombineFilePath(const std::string& pattern, const std::string& name) const;
};

}  // namespace Ostra
