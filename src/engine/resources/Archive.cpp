#include "resources/Archive.h"

#include <SDL_thread.h>
#include <zip.h>

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <set>
#include <thread>

#include "resources/ArchiveThread.h"
#include "values/Error.h"
#include "world/Files.h"
#include "world/Log.h"

namespace Ostra {

namespace {

constexpr zip_uint64_t kMostFiles = 100'000;
constexpr zip_uint64_t kLargestFile = 512 << 20;
constexpr zip_uint64_t kMostGrowth = 1032;  // the maximum compression ratio of the deflate format

// Returns whether the path is relative, has no backslash, and has no part that is empty, "." or "..".
bool isPlainPath(std::string_view path) {
  if (path.empty() || path.find('\\') != std::string_view::npos || path.find('\0') != std::string_view::npos)
    return false;
  for (size_t begin = 0; begin <= path.size();) {
    const size_t end = std::min(path.find('/', begin), path.size());
    const std::string_view step = path.substr(begin, end - begin);
    if (step.empty() || step == "." || step == "..") return false;
    begin = end + 1;
  }
  return true;
}

std::string textOf(zip_error_t error) {
  std::string text = zip_error_strerror(&error);
  zip_error_fini(&error);
  return text;
}

// Returns whether the file has a format that is already compressed.
bool isPacked(std::string_view file) {
  for (const std::string_view extension : {".png", ".jpg", ".ogg", ".mp3"})
    if (file.ends_with(extension)) return true;
  return false;
}

// The thread on which each ArchiveOpening reads its archive.
class ArchiveOpeningThread {
public:
  using Work = std::packaged_task<std::shared_ptr<Archive>()>;

  ArchiveOpeningThread()
      : thread_([this](const std::stop_token& stop) {
          run(stop);
          SDL_TLSCleanup();  // frees SDL's error text for this thread, left by a damaged picture
        }) {}

  std::shared_future<std::shared_ptr<Archive>> add(Work work) {
    std::shared_future<std::shared_ptr<Archive>> result = work.get_future();
    const std::scoped_lock lock(mutex_);
    waiting_.push_back(std::move(work));
    ++unfinished_;
    changed_.notify_all();
    return result;
  }

  void finish() {
    std::unique_lock lock(mutex_);
    changed_.wait(lock, [this] { return unfinished_ == 0; });
  }

private:
  void run(const std::stop_token& stop) {
    while (true) {
      std::unique_lock lock(mutex_);
      if (!changed_.wait(lock, stop, [this] { return !waiting_.empty(); })) return;
      Work work = std::move(waiting_.front());
      waiting_.pop_front();
      lock.unlock();
      work();
      lock.lock();
      --unfinished_;
      changed_.notify_all();
    }
  }

  std::mutex mutex_;
  std::condition_variable_any changed_;
  std::deque<Work> waiting_;
  int unfinished_ = 0;   // number of waiting archives, and of the archive that is being opened
  std::jthread thread_;  // declared last, so that it ends before the other members are destroyed
};

}  // namespace

struct Archive::Zip {
  std::string bytes;
  zip_t* handle = nullptr;
  std::mutex mutex;  // the library isn't thread-safe
  ~Zip() {
    if (handle) zip_discard(handle);
  }
};

Archive::Archive() : zip_(std::make_unique<Zip>()) {}
Archive::~Archive() = default;

std::shared_ptr<Archive> Archive::check(std::string bytes, const std::string& what) {
  const std::shared_ptr<Archive> archive(new Archive);
  archive->name = what;
  Zip& zip = *archive->zip_;
  zip.bytes = std::move(bytes);

  zip_error_t error;
  zip_error_init(&error);
  zip_source_t* source = zip_source_buffer_create(zip.bytes.data(), zip.bytes.size(), 0, &error);
  if (source) zip.handle = zip_open_from_source(source, ZIP_RDONLY | ZIP_CHECKCONS, &error);
  if (!zip.handle) {
    zip_source_free(source);
    throw Error("Opening the archive {}: {}", what, textOf(error));
  }

  const auto count = static_cast<zip_uint64_t>(zip_get_num_entries(zip.handle, 0));
  if (count > kMostFiles) throw Error("Opening the archive {}: {} files are too many", what, count);
  std::set<std::string_view> names;
  for (zip_uint64_t i = 0; i < count; ++i) {
    zip_stat_t file;
    constexpr zip_uint64_t kNeeded = ZIP_STAT_NAME | ZIP_STAT_SIZE | ZIP_STAT_COMP_SIZE;
    if (zip_stat_index(zip.handle, i, 0, &file) != 0 || (file.valid & kNeeded) != kNeeded)
      throw Error("Opening the archive {}: the entry of file {} is incomplete", what, i);
    if (!isPlainPath(file.name)) throw Error("Opening the archive {}: '{}' isn't a valid path", what, file.name);
    if (!names.insert(file.name).second) throw Error("Opening the archive {}: it contains '{}' twice", what, file.name);
    if (file.size > kLargestFile || file.comp_size > zip.bytes.size() || file.size > file.comp_size * kMostGrowth + 64)
      throw Error("Opening the archive {}: '{}' has an invalid size of {} bytes", what, file.name, file.size);
  }
  archive->files_.assign(names.begin(), names.end());
  return archive;
}

std::shared_ptr<Archive> Archive::registerOpen(std::shared_ptr<Archive> archive) {
  auto& open = service<Resources>().archives_;
  std::erase_if(open, [](const std::weak_ptr<Archive>& each) { return each.expired(); });
  open.push_back(archive);
  return archive;
}

// Reads the pictures in advance, because decoding a large one later would delay a frame. Assets that can't be read are
// skipped: loading them later reports the error.
void Archive::readSlowAssets() {
  for (const std::string& file : files_)
    for (const AssetKindInfo* kind : AssetKindInfo::reading(file)) {
      if (kind->time != AssetKindInfo::Time::WithArchive) continue;
      try {
        loaded_.add(*kind, file.substr(0, file.rfind('.')), kind->read(file, read(file).value()));
      } catch (const std::exception&) {
      }
    }
}

std::shared_ptr<Archive> Archive::of(std::string bytes, const std::string& what) {
  return registerOpen(check(std::move(bytes), what));
}

std::shared_ptr<Archive> Archive::open(const std::filesystem::path& file) {
  auto bytes = readFile(file);
  if (!bytes) throw Error("There is no archive {}", file.string());
  return of(std::move(*bytes), file.string());
}

std::optional<std::string> Archive::read(const std::string& file) {
  const std::scoped_lock lock(zip_->mutex);
  const zip_int64_t index = zip_name_locate(zip_->handle, file.c_str(), 0);
  if (index < 0) return std::nullopt;
  zip_stat_t known;
  zip_stat_index(zip_->handle, static_cast<zip_uint64_t>(index), 0, &known);
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> opened(
      zip_fopen_index(zip_->handle, static_cast<zip_uint64_t>(index), 0), zip_fclose);
  if (!opened) throw Error("Reading {} in {}: {}", file, name, zip_strerror(zip_->handle));

  std::string content(known.size, '\0');
  size_t done = 0;
  char beyond = 0;
  // The zip library compares a file's checksum only when a read goes beyond the end of the file. So the last read asks
  // for one byte more.
  while (true) {
    const bool full = done == content.size();
    const zip_int64_t count =
        zip_fread(opened.get(), full ? &beyond : content.data() + done, full ? 1 : content.size() - done);
    if (count < 0) throw Error("Reading {} in {}: {}", file, name, zip_file_strerror(opened.get()));
    if (count == 0) break;
    done += static_cast<size_t>(count);
    if (full) break;
  }
  if (done != content.size()) throw Error("Reading {} in {}: its length differs from the archive's list", file, name);
  return content;
}

std::optional<std::shared_ptr<Asset>> Archive::find(const std::type_info& kind, const std::string& path) {
  struct ArchivePriorityScope {
    explicit ArchivePriorityScope(Archive* archive) { service<Resources>().reading_.push_back(archive); }
    ~ArchivePriorityScope() { service<Resources>().reading_.pop_back(); }
  } const mark(this);
  return loaded_.load(*this, kind, path);
}

std::vector<std::shared_ptr<Asset>> Archive::loadAll() {
  std::vector<std::shared_ptr<Asset>> all;
  for (const std::string& file : files_)
    for (const AssetKindInfo* kind : AssetKindInfo::reading(file))
      for (const std::string& extension : kind->extensions)
        if (file.ends_with(extension))
          if (auto asset = load(kind->type, file.substr(0, file.size() - extension.size())))
            all.push_back(std::move(asset));
  return all;
}

std::string Archive::write(const Files& files) {
  zip_error_t error;
  zip_error_init(&error);
  zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, &error);
  zip_t* zip = target ? zip_open_from_source(target, ZIP_TRUNCATE, &error) : nullptr;
  if (!zip) {
    zip_source_free(target);
    throw Error("Writing an archive: {}", textOf(error));
  }
  zip_source_keep(target);
  const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> kept(target, zip_source_free);
  std::unique_ptr<zip_t, void (*)(zip_t*)> unfinished(zip, zip_discard);

  for (const auto& [name, content] : files) {
    if (!isPlainPath(name)) throw Error("Writing an archive: '{}' isn't a valid path", name);
    zip_source_t* source = zip_source_buffer(zip, content.data(), content.size(), 0);
    const zip_int64_t index = source ? zip_file_add(zip, name.c_str(), source, ZIP_FL_ENC_UTF_8) : -1;
    if (index < 0) {
      zip_source_free(source);
      throw Error("Writing {} into an archive: {}", name, zip_strerror(zip));
    }
    const auto at = static_cast<zip_uint64_t>(index);
    zip_set_file_compression(zip, at, isPacked(name) ? ZIP_CM_STORE : ZIP_CM_DEFLATE, 9);
    // 1 January 2000, so that the same files give the same bytes.
    constexpr zip_uint16_t kFixedDate = (2000 - 1980) << 9 | 1 << 5 | 1;
    zip_file_set_dostime(zip, at, 0, kFixedDate, 0);
  }
  if (zip_close(zip) != 0) throw Error("Writing an archive: {}", zip_strerror(zip));
  unfinished.release();

  zip_stat_t whole;
  if (zip_source_open(target) != 0 || zip_source_stat(target, &whole) != 0)
    throw Error("Writing an archive: {}", textOf(*zip_source_error(target)));
  std::string bytes(whole.size, '\0');
  const zip_int64_t count = zip_source_read(target, bytes.data(), bytes.size());
  zip_source_close(target);
  if (count != static_cast<zip_int64_t>(bytes.size())) throw Error("Writing an archive: the result is incomplete");
  return bytes;
}

ArchiveOpening::ArchiveOpening(const std::filesystem::path& file)
    : opened_(service<ArchiveOpeningThread>().add(ArchiveOpeningThread::Work([file] {
        auto bytes = readFile(file);
        if (!bytes) throw Error("There is no archive {}", file.string());
        std::shared_ptr<Archive> archive = Archive::check(std::move(*bytes), file.string());
        archive->readSlowAssets();
        return archive;
      }))) {}

bool ArchiveOpening::done() const { return opened_.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }

std::shared_ptr<Archive> ArchiveOpening::result() { return Archive::registerOpen(opened_.get()); }

void finishOpeningArchives() { service<ArchiveOpeningThread>().finish(); }

}  // namespace Ostra
