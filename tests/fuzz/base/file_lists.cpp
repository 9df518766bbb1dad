#include <cstdlib>
#include <filesystem>

#include "FuzzTarget.h"
#include "assets/AssetLoadTypeManager.h"
#include "assets/VersionRecords.h"
#include "reflection/Type.h"

// A path that isAssetPath() accepts must lie inside the folder of assets.
void Ostra::tryBytes(std::string_view bytes) {
  GameVersion::VersionManifest list;
  ReadContext reading("list");
  TypeConverter<GameVersion::VersionManifest>::read(parseJson(bytes, "list"), list, reading);
  if (!list.FilesData) return;
  for (const auto& file : changedFiles(*list.FilesData, {})) {
    const auto place = (std::filesystem::path("/data") / file.FilePath).lexically_normal();
    if (AssetLoadTypeManager::isAssetPath(file.FilePath) && !place.string().starts_with("/data/gameassets/")) abort();
  }
}
