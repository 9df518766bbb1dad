#include "core/AppPersistentDataPathFileHelper.h"

#include "app/Platform.h"
#include "world/Global.h"

namespace Ostra {

namespace {

namespace fs = std::filesystem;

// Returns whether a relative path stays inside of its folder. The path may contain "..", as long as it doesn't leave
// the folder.
bool staysInside(std::string_view path) {
  int depth = 0;
  for (size_t start = 0; start <= path.size();) {
    const size_t end = std::min(path.find('/', start), path.size());
    const std::string_view part = path.substr(start, end - start);
    start = end + 1;
    if (part == "..")
      --depth;
    else if (!part.empty() && part != ".")
      ++depth;
    if (depth < 0) return false;
  }
  return true;
}

}  // namespace

std::string AppPersistentDataPathFileHelper::BasePath() {
  const fs::path& folder = service<Platform>().dataFolder;
  if (folder.empty()) throw Error("The client has no data folder");
  return folder.string() + "/";
}

std::string AppPersistentDataPathFileHelper::FullPath(const std::string& path) {
  if (!staysInside(path)) throw Error("The path '{}' leads out of the data folder", path);
  return BasePath() + path;
}

bool AppPersistentDataPathFileHelper::ExistsDir(const std::string& path) { return fs::is_directory(FullPath(path)); }

void AppPersistentDataPathFileHelper::CreateDir(const std::string& path) { fs::create_directories(FullPath(path)); }

void AppPersistentDataPathFileHelper::DeleteDir(const std::string& path, bool recursive) {
  if (!ExistsDir(path)) return;
  if (recursive)
    fs::remove_all(FullPath(path));
  else
    fs::remove(FullPath(path));
}

bool AppPersistentDataPathFileHelper::ExistsFileByFullPath(const std::string& path) {
  return fs::exists(path) && !fs::is_directory(path);
}

std::optional<std::string> AppPersistentDataPathFileHelper::GetLocalFile(const std::string& path) {
  return readFile(FullPath(path));
}

std::shared_ptr<Archive> AppPersistentDataPathFileHelper::GetLocalAssetBundleByFullPath(const std::string& path) {
  return ExistsFileByFullPath(path) ? Archive::open(path) : nullptr;
}

void AppPersistentDataPathFileHelper::CreateLocalFile(const std::string& path, const std::string& bytes) {
  replaceFile(FullPath(path), bytes);
}

FileStream AppPersistentDataPathFileHelper::CreateLocalFile(const std::string& path) {
  return FileStream(FullPath(path), FileMode::Create);
}

void AppPersistentDataPathFileHelper::DeleteFileByFullPath(const std::string& path) {
  if (ExistsFileByFullPath(path)) fs::remove(path);
}

int64_t AppPersistentDataPathFileHelper::GetLocalFileSizeByFullPath(const std::string& path) {
  return static_cast<int64_t>(fs::file_size(path));
}

}  // namespace Ostra
