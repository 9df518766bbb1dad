#pragma once

#include <string>

#include "assets/AssetType.h"
#include "core/GameConfigManager.h"
#include "core/LetterCase.h"

namespace Ostra {

// Where the file of an asset lies. Each is an archive of its own, without extension and under a lower-case path:
// "gameassets/unitmodel/unit_dunbing" in the installed package, and below the data folder once it was updated.
class AssetPathManager {
public:
  static AssetPathManager& Instance();

  std::string rootPath(LoadAssetMode mode) const;
  // With {0} in place of the file name; empty for a mode without files.
  std::string GetAssetFilePath(AssetType kind, LoadAssetMode mode) const;
  std::string GetAssetExtensionName(AssetType kind) const { return assetTypeInfo(kind).Extension; }
  std::string GetAssetPath(AssetType kind) const { return lowerCase(assetTypeInfo(kind).AssetPath()); }
  std::string CombineFilePath(const std::string& pattern, const std::string& name) const;
};

}  // namespace Ostra
