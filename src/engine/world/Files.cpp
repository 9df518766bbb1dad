#include "world/Files.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <cstring>

#include "values/Error.h"

namespace Ostra {

namespace {

class OpenFile {
public:
  OpenFile(const std::filesystem::path& path, int flags)
      : path_(path), number_(::open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
  ~OpenFile() {
    if (number_ >= 0) ::close(number_);
  }
  explicit operator bool() const { return number_ >= 0; }
  int number() const { return number_; }
  [[noreturn]] void fail(const char* doing) const {
    throw Error("{} {}: {}", doing, path_.string(), std::strerror(errno));
  }

private:
  std::filesystem::path path_;
  int number_;
};

}  // namespace

std::optional<std::string> readFile(const std::filesystem::path& path) {
  const OpenFile file(path, O_RDONLY);
  if (!file) {
    if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
    file.fail("Opening");
  }
  std::string content;
  char buffer[65536];
  while (const ssize_t count = ::read(file.number(), buffer, sizeof buffer)) {
    if (count > 0)
      content.append(buffer, static_cast<size_t>(count));
    else if (errno != EINTR)
      file.fail("Reading");
  }
  return content;
}

void replaceFile(const std::filesystem::path& path, std::string_view content) {
  std::error_code error;
  std::filesystem::create_directories(path.parent_path(), error);
  std::filesystem::path part = path;
  part += ".part";
  try {
    const OpenFile file(part, O_WRONLY | O_CREAT | O_TRUNC);
    if (!file) file.fail("Creating");
    while (!content.empty()) {
      const ssize_t count = ::write(file.number(), content.data(), content.size());
      if (count > 0)
        content.remove_prefix(static_cast<size_t>(count));
      else if (errno != EINTR)
        file.fail("Writing");
    }
    if (::fsync(file.number()) != 0) file.fail("Writing");
    std::filesystem::rename(part, path);
  } catch (...) {
    std::filesystem::remove(part, error);
    throw;
  }
}

}  // namespace Ostra
