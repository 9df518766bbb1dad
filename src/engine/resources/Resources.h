#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "resources/Asset.h"

namespace Ostra {

class Archive;

// Where files come from: a folder, an archive.
class FileSource {
public:
  virtual ~FileSource() = default;
  virtual std::optional<std::string> read(const std::string& path) = 0;  // none when there is no such file
};

class FolderSource : public FileSource {
public:
  explicit FolderSource(std::filesystem::path root) : root_(std::move(root)) {}
  std::optional<std::string> read(const std::string& path) override;

private:
  std::filesystem::path root_;
};

// Assets that were read from one place, each once.
class LoadedAssets {
public:
  // Nothing when there is no file for it, none when the file has a fault: that is logged once.
  std::optional<std::shared_ptr<Asset>> load(FileSource& from, const std::type_info& kind, const std::string& path);
  void releaseUnused();  // forgets what nobody else holds

private:
  using Key = std::pair<const AssetKind*, std::string>;
  std::optional<std::shared_ptr<Asset>> read(const Key& key, FileSource& from, const std::string& file);

  std::map<Key, std::shared_ptr<Asset>> loaded_;
  std::vector<Key> reading_;
};

// The built-in resources: found by kind and path, without extension. A missing or broken one is none, and is logged
// once. What an asset refers to is looked for in the archive that it lies in, here, and in all open archives.
class Resources : private FileSource {
public:
  void add(std::shared_ptr<FileSource> source);  // asked after those that came before

  template <class T>
  std::shared_ptr<T> load(const std::string& path) {
    return std::static_pointer_cast<T>(load(typeid(T), path));
  }
  std::shared_ptr<Asset> load(const std::type_info& kind, const std::string& path);
  std::optional<std::string> read(const std::string& file) override;  // with extension

  void releaseUnused() { loaded_.releaseUnused(); }

private:
  friend class Archive;
  std::optional<std::shared_ptr<Asset>> find(const std::type_info& kind, const std::string& path);

  std::vector<std::shared_ptr<FileSource>> sources_;
  LoadedAssets loaded_;
  std::vector<std::weak_ptr<Archive>> archives_;  // open ones
  std::vector<Archive*> reading_;                 // those whose assets are being read, the innermost last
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
