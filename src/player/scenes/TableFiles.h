#pragma once

#include "assets/AssetItemManagers.h"
#include "tables/TableRows.h"

namespace Ostra {

// Returns the bytes of a table from the assets. If there is no such file, logs an error and returns null.
inline TableFile tableFileOf(const std::string& name) {
  const auto asset = AssetItemManager_ExcelDataBytesFile::Instance().GetAssetItem(name);
  return asset ? TableFile(asset, &asset->bytes) : nullptr;
}

}  // namespace Ostra
