#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "resources/Asset.h"

namespace Ostra {

class Archive;

// A source of files, such as a folder or an archive.
class AssetSource {
public:
  virtual ~AssetSource() = default;
  virtual std::optional<std::string> read(const std::string& path) = 0;  // none if the file doesn't exist
};

class FolderSource : public AssetSource {
public:
  explicit FolderSource(std::filesystem::path root) : root_(std::move(root)) {}
  std::optional<std::string> read(const std::string& path) override;

private:
  std::filesystem::path root_;
};

// A cache of the assets that were read from one source.
class LoadedAssets {
public:
  // Returns none if the source doesn't contain the asset. If the file is damaged, logs that once and returns null.
  std::optional<std::shared_ptr<Asset>> load(AssetSource& from, const std::type_info& kind, const std::string& path);
  void add(const AssetKindInfo& kind, const std::string& path, std::shared_ptr<Asset> asset);
  void releaseUnused();  // releases assets that nothing else refers to

private:
  using Key = std::pair<const AssetKindInfo*, std::string>;
  std::optional<std::shared_ptr<Asset>> read(const Key& key, AssetSource& from, const std::string& file);

  std::map<Key, std::shared_ptr<Asset>> loaded_;
  std::vector<Key> reading_;
};

// Finds assets by kind and path without extension. Searches the built-in resources, then all open archives. While an
// asset of an archive is being read, searches that archive first. If an asset is missing or damaged, logs that once and
// returns null.
class Resources : private AssetSource {
public:
  void add(std::shared_ptr<AssetSource> source);  // searched after the earlier sources

  template <class T>
  std::shared_ptr<T> load(const std::string& path) {
    return std::static_pointer_cast<T>(load(typeid(T), path));
  }
  std::shared_ptr<Asset> load(const std::type_info& kind, const std::string& path);
  std::optional<std::string> read(const std::string& file) override;  // the path includes the extension

  void releaseUnused() { loaded_.releaseUnused(); }

private:
  friend class Archive;
  std::optional<std::shared_ptr<Asset>> find(const std::type_info& kind, const std::string& path);

  std::vector<std::shared_ptr<AssetSource>> sources_;
  LoadedAssets loaded_;
  std::vector<std::weak_ptr<Archive>> archives_;  // open archives
  std::vector<Archive*> reading_;                 // archives whose assets are being read, innermost last
};

template <class T>
std::shared_ptr<T> loadResource(const std::string& path);

}  // namespace Ostra

#include "world/Global.h"

namespace Ostra {

template <class T>
std::shared_ptr<T> loadResource(const std::string& path) {
  return service<Resources>().load<T>(path);
}

}  // namespace Ostra
