#include "resources/Resources.h"

#include <algorithm>
#include <typeindex>

#include "values/Error.h"
#include "values/Ref.h"
#include "world/Files.h"
#include "world/Log.h"

namespace Ostra {

namespace {

std::vector<const AssetKind*>& kinds() {
  static auto& kinds = *new std::vector<const AssetKind*>;
  return kinds;
}

std::shared_ptr<Asset> readText(const std::string&, const std::string& bytes) {
  auto text = std::make_shared<TextAsset>();
  text->bytes = bytes;
  return text;
}

// Out of the root is no place for a resource, however it is written.
bool staysInside(const std::filesystem::path& path) {
  return !path.is_absolute() && std::find(path.begin(), path.end(), "..") == path.end();
}

}  // namespace

AssetKind::AssetKind(const std::type_info& type, std::vector<std::string> extensions, Reader read)
    : type(type), extensions(std::move(extensions)), read(std::move(read)) {
  kinds().push_back(this);
}

std::optional<std::string> FolderSource::read(const std::string& path) {
  if (!staysInside(path)) return std::nullopt;
  return readFile(root_ / path);
}

void Resources::add(std::unique_ptr<FileSource> source) { sources_.push_back(std::move(source)); }

std::optional<std::string> Resources::read(const std::string& file) {
  for (const auto& source : sources_)
    if (auto bytes = source->read(file)) return bytes;
  return std::nullopt;
}

std::shared_ptr<Asset> Resources::load(const std::type_info& type, const std::string& path) {
  const auto kind =
      std::find_if(kinds().begin(), kinds().end(), [&](const AssetKind* each) { return each->type == type; });
  if (kind == kinds().end()) throw Error("Nothing reads files as {}", readableTypeName(type));

  const auto known = loaded_.find({*kind, path});
  if (known != loaded_.end()) return known->second;
  for (const std::string& extension : (*kind)->extensions) {
    try {
      const auto bytes = read(path + extension);
      if (!bytes) continue;
      std::shared_ptr<Asset> asset = (*kind)->read(path + extension, *bytes);
      asset->name = path;
      return loaded_[{*kind, path}] = asset;
    } catch (const std::exception& error) {
      Log::errorOnce("{}{}: {}", path, extension, error.what());
      return nullptr;
    }
  }
  Log::errorOnce("No {} '{}'", readableTypeName(type), path);
  return nullptr;
}

void Resources::releaseUnused() {
  std::erase_if(loaded_, [](const auto& entry) { return entry.second.use_count() == 1; });
}

std::shared_ptr<Asset> loadAsset(const std::type_info& kind, const std::string& path) {
  return service<Resources>().load(kind, path);
}

const AssetKind kTexts = AssetKind::of<TextAsset>({".txt", ".json", ".bytes", ".lua", ".xml"}, readText);

}  // namespace Ostra
