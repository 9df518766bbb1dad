#include "resources/Resources.h"

#include <algorithm>

#include "resources/Archive.h"
#include "values/Error.h"
#include "values/Ref.h"
#include "world/Files.h"
#include "world/Log.h"

namespace Ostra {

namespace {

std::vector<const AssetKindInfo*>& kinds() {
  static auto& kinds = *new std::vector<const AssetKindInfo*>;
  return kinds;
}

std::shared_ptr<Asset> readText(const std::string&, const std::string& bytes) {
  auto text = std::make_shared<TextAsset>();
  text->bytes = bytes;
  return text;
}

// Returns false for paths that could lead out of the root folder.
bool staysInside(const std::filesystem::path& path) {
  return !path.is_absolute() && std::find(path.begin(), path.end(), "..") == path.end();
}

}  // namespace

AssetKindInfo::AssetKindInfo(const std::type_info& type, bool isGroup, std::vector<std::string> extensions, Reader read,
    StandIn standIn, Time time)
    : type(type),
      isGroup(isGroup),
      extensions(std::move(extensions)),
      read(std::move(read)),
      standIn(std::move(standIn)),
      time(time) {
  kinds().push_back(this);
}

std::vector<const AssetKindInfo*> AssetKindInfo::reading(std::string_view file) {
  std::vector<const AssetKindInfo*> reading;
  size_t longest = 0;
  for (const AssetKindInfo* kind : kinds())
    for (const std::string& extension : kind->extensions) {
      if (!file.ends_with(extension) || extension.size() < longest) continue;
      if (extension.size() > longest) reading.clear();
      longest = extension.size();
      reading.push_back(kind);
    }
  return reading;
}

std::optional<std::string> FolderSource::read(const std::string& path) {
  if (!staysInside(path)) return std::nullopt;
  return readFile(root_ / path);
}

// Returns none if the file doesn't exist.
std::optional<std::shared_ptr<Asset>> LoadedAssets::read(const Key& key, AssetSource& from, const std::string& file) {
  struct AssetCycleGuard {
    AssetCycleGuard(std::vector<Key>& all, const Key& key) : all(all) { all.push_back(key); }
    ~AssetCycleGuard() { all.pop_back(); }
    std::vector<Key>& all;
  };
  if (std::find(reading_.begin(), reading_.end(), key) != reading_.end()) throw Error("{} refers to itself", file);
  const AssetCycleGuard mark(reading_, key);
  try {
    const auto bytes = from.read(file);
    if (!bytes) return std::nullopt;
    std::shared_ptr<Asset> asset = key.first->read(file, *bytes);
    asset->name = key.second;
    return asset;
  } catch (const std::exception& error) {
    Log::errorOnce("{}: {}", file, error.what());
    return nullptr;
  }
}

std::optional<std::shared_ptr<Asset>> LoadedAssets::load(
    AssetSource& from, const std::type_info& type, const std::string& path) {
  bool known = false, isGroup = false;
  for (const AssetKindInfo* kind : kinds()) {
    if (kind->type != type) continue;
    known = true;
    isGroup = kind->isGroup;
    const Key key(kind, path);
    if (const auto loaded = loaded_.find(key); loaded != loaded_.end()) return loaded->second;
    for (const std::string& extension : kind->extensions)
      if (auto asset = read(key, from, path + extension)) return loaded_[key] = std::move(*asset);
  }
  if (!known) throw Error("No AssetKindInfo is defined for {}", readableTypeName(type));
  if (isGroup) return std::nullopt;  // a file with several assets can't be part of another one

  const size_t mark = path.find('#');
  const std::string part = mark == std::string::npos ? "" : path.substr(mark + 1);
  for (const AssetKindInfo* kind : kinds()) {
    if (!kind->isGroup || kind->type == type) continue;
    const auto group = load(from, kind->type, path.substr(0, mark));
    if (!group) continue;
    if (!*group) return nullptr;
    if (auto found = std::static_pointer_cast<MultiAssetFile>(*group)->part(type, part)) return found;
  }
  return std::nullopt;
}

void LoadedAssets::add(const AssetKindInfo& kind, const std::string& path, std::shared_ptr<Asset> asset) {
  asset->name = path;
  loaded_[{&kind, path}] = std::move(asset);
}

void LoadedAssets::releaseUnused() {
  std::erase_if(loaded_, [](const auto& entry) { return entry.second.use_count() <= 1; });
}

void Resources::add(std::shared_ptr<AssetSource> source) { sources_.push_back(std::move(source)); }

std::optional<std::string> Resources::read(const std::string& file) {
  for (const auto& source : sources_)
    if (auto bytes = source->read(file)) return bytes;
  return std::nullopt;
}

std::optional<std::shared_ptr<Asset>> Resources::find(const std::type_info& kind, const std::string& path) {
  if (!reading_.empty())
    if (auto found = reading_.back()->find(kind, path)) return found;
  if (auto found = loaded_.load(*this, kind, path)) return found;
  for (size_t i = 0; i < archives_.size(); ++i)
    if (const auto archive = archives_[i].lock())
      if (auto found = archive->find(kind, path)) return found;
  return std::nullopt;
}

std::shared_ptr<Asset> Resources::load(const std::type_info& kind, const std::string& path) {
  if (const auto found = find(kind, path)) return *found;
  Log::errorOnce("No {} '{}'", readableTypeName(kind), path);
  return nullptr;
}

std::shared_ptr<Asset> loadAsset(const std::type_info& type, const std::string& path) {
  if (auto found = service<Resources>().load(type, path)) return found;
  for (const AssetKindInfo* kind : kinds())
    if (kind->type == type && kind->standIn) {
      std::shared_ptr<Asset> standIn = kind->standIn();
      standIn->name = path;
      return standIn;
    }
  return nullptr;
}

const AssetKindInfo kTexts = AssetKindInfo::of<TextAsset>({".txt", ".json", ".bytes", ".lua", ".xml"}, readText);

}  // namespace Ostra
