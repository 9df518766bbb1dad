#pragma once

#include <filesystem>
#include <future>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "resources/Resources.h"

namespace Ostra {

// A file with one main asset, named like the archive, and what belongs to it; inside it is a zip. It is read and
// checked whole when it opens, so nothing waits for the disk later. What was loaded from it lives on when the archive
// goes.
class Archive : public Asset, public FileSource {
public:
  ~Archive() override;

  // Throws when there is no such file, or when it has a fault.
  static std::shared_ptr<Archive> open(const std::filesystem::path& file);
  static std::shared_ptr<Archive> of(std::string bytes, const std::string& what);

  const std::vector<std::string>& files() const { return files_; }
  std::optional<std::string> read(const std::string& file) override;  // from any thread

  // None when it isn't in here. One with a fault is none too, and is logged once.
  template <class T>
  std::shared_ptr<T> load(const std::string& path) {
    return std::static_pointer_cast<T>(load(typeid(T), path));
  }
  std::shared_ptr<Asset> load(const std::type_info& kind, const std::string& path) {
    return find(kind, path).value_or(nullptr);
  }
  std::vector<std::shared_ptr<Asset>> loadAll();

  using Files = std::vector<std::pair<std::string, std::string>>;  // names and contents
  static std::string write(const Files& files);                    // the same files give the same bytes

private:
  friend class ArchiveOpening;
  friend class Resources;
  struct Zip;
  Archive();
  static std::shared_ptr<Archive> check(std::string bytes, const std::string& what);
  static std::shared_ptr<Archive> join(std::shared_ptr<Archive> archive);  // from now on, others find what is in it
  void unpackPictures();                                                   // from any thread
  std::optional<std::shared_ptr<Asset>> find(const std::type_info& kind, const std::string& path);

  std::unique_ptr<Zip> zip_;
  std::vector<std::string> files_;
  std::map<std::string, std::shared_ptr<Asset>> pictures_;  // that were unpacked before anybody asked
  LoadedAssets loaded_;
};

// Opens an archive beside the frames:
//
//   ArchiveOpening opening(file);
//   co_await until([&] { return opening.done(); });
//   const std::shared_ptr<Archive> archive = opening.result();
class ArchiveOpening {
public:
  explicit ArchiveOpening(const std::filesystem::path& file);
  bool done() const;
  std::shared_ptr<Archive> result();  // waits when it isn't done; throws what went wrong

private:
  std::shared_future<std::shared_ptr<Archive>> opened_;
};

}  // namespace Ostra
