#pragma once

#include <filesystem>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "resources/Asset.h"

namespace Ostra {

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

// The built-in resources: found by kind and path, without extension. A missing or broken one is none, and is logged
// once.
class Resources {
public:
  void add(std::unique_ptr<FileSource> source);  // asked after those that came before

  template <class T>
  std::shared_ptr<T> load(const std::string& path) {
    return std::static_pointer_cast<T>(load(typeid(T), path));
  }
  std::shared_ptr<Asset> load(const std::type_info& kind, const std::string& path);
  std::optional<std::string> read(const std::string& file);  // with extension

  void releaseUnused();  // forgets what nobody else holds

private:
  std::vector<std::unique_ptr<FileSource>> sources_;
  std::map<std::pair<const AssetKind*, std::string>, std::shared_ptr<Asset>> loaded_;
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
