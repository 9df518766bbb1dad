#pragma once

#include <filesystem>
#include <future>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "resources/Resources.h"

namespace Ostra {

// A zip file with assets. The whole file is read into memory, so reading its files never waits for the disk. Loaded
// assets stay valid after the archive is destroyed.
class Archive : public Asset, public AssetSource {
public:
  ~Archive() override;

  // Throws if the archive is missing or invalid.
  static std::shared_ptr<Archive> open(const std::filesystem::path& file);
  static std::shared_ptr<Archive> of(std::string bytes, const std::string& what);

  const std::vector<std::string>& files() const { return files_; }
  std::optional<std::string> read(const std::string& file) override;  // can be called from any thread

  // Returns null if the archive has no such asset. If the asset is damaged, logs that once and returns null.
  template <class T>
  std::shared_ptr<T> load(const std::string& path) {
    return std::static_pointer_cast<T>(load(typeid(T), path));
  }
  std::shared_ptr<Asset> load(const std::type_info& kind, const std::string& path) {
    return find(kind, path).value_or(nullptr);
  }
  std::vector<std::shared_ptr<Asset>> loadAll();

  using Files = std::vector<std::pair<std::string, std::string>>;  // names and contents
  static std::string write(const Files& files);                    // the same files always give the same bytes

private:
  friend class ArchiveOpening;
  friend class Resources;
  struct Zip;
  Archive();
  static std::shared_ptr<Archive> check(std::string bytes, const std::string& what);
  // Registers the archive, so that assets outside of it can refer to its files.
  static std::shared_ptr<Archive> registerOpen(std::shared_ptr<Archive> archive);
  // Reads the assets that are slow to decode: the pictures. ArchiveOpening calls it on its thread, before it registers
  // the archive.
  void readSlowAssets();
  std::optional<std::shared_ptr<Asset>> find(const std::type_info& kind, const std::string& path);

  std::unique_ptr<Zip> zip_;
  std::vector<std::string> files_;
  LoadedAssets loaded_;
};

// Opens an archive in the background:
//
//   ArchiveOpening opening(file);
//   co_await until([&] { return opening.done(); });
//   const std::shared_ptr<Archive> archive = opening.result();
class ArchiveOpening {
public:
  explicit ArchiveOpening(const std::filesystem::path& file);
  bool done() const;
  std::shared_ptr<Archive> result();  // waits if it isn't done; throws if opening failed

private:
  std::shared_future<std::shared_ptr<Archive>> opened_;
};

}  // namespace Ostra
