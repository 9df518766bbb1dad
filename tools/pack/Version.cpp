#include "StrictContentReader.h"
#include "assets/VersionRecords.h"
#include "core/Md5Util.h"
#include "world/Files.h"

using namespace Ostra;

namespace {

template <class T>
std::string write(const T& record) {
  return writeJson(TypeConverter<T>::write(record));
}

}  // namespace

void packVersion(Packing& packing) {
  const std::string source = "version.json";
  const auto text = readFile(packing.content / source);
  if (!text) return packing.fault(source + " is missing. It contains the version of the game.");
  GameVersion::VersionData version;
  StrictContentReader reading(packing, source);
  TypeConverter<GameVersion::VersionData>::read(parseJson(*text, source), version, reading);
  if (version.GameVersion.empty() || version.HotterVersion < 1)
    packing.fault(source + ": GameVersion must be a text, and HotterVersion at least 1");

  std::vector<GameVersion::AssetVersionData> assets;
  for (const auto& [place, content] : packing.files)
    if (place.begin()->string() == "gameassets")
      assets.push_back(
          {place.generic_string(), static_cast<int64_t>(content.size()), GenUtil::Util::Md5Util::Md5Sum(content)});
  packing.files["VersionData.txt"] = write(version);
  packing.files["VersionManifest.txt"] = write(GameVersion::VersionManifest{std::move(assets)});
}
