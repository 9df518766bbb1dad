#include "world/Files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <cstring>
#include <utility>

#include "values/Error.h"

namespace Ostra {

namespace {

constexpr const char* kUnfinished = ".part";

void makeFolderOf(const std::filesystem::path& file) {
  const std::filesystem::path folder = file.parent_path();
  std::error_code error;
  if (!folder.empty()) std::filesystem::create_directories(folder, error);
  if (error) throw Error("Creating the folder {}: {}", folder.string(), error.message());
}

}  // namespace

class FileStream::Buffer : public std::streambuf {
public:
  Buffer(std::filesystem::path file, FileMode mode) : file_(std::move(file)), written_(file_), mode_(mode) {
    if (mode == FileMode::Create) written_ += kUnfinished;
    if (mode != FileMode::Open) makeFolderOf(file_);
    static constexpr int kFlags[] = {O_RDONLY, O_WRONLY | O_CREAT | O_TRUNC, O_WRONLY | O_CREAT | O_APPEND};
    number_ = ::open(written_.c_str(), kFlags[static_cast<size_t>(mode)] | O_CLOEXEC, 0644);
    if (number_ < 0) fail("Opening");
  }

  ~Buffer() override {
    if (number_ < 0) return;
    if (mode_ == FileMode::Create) {
      std::error_code error;
      std::filesystem::remove(written_, error);
    }
    ::close(number_);
  }

  void close() {
    if (number_ < 0) return;
    writeOut();
    if (mode_ == FileMode::Create) {
      if (::fsync(number_) != 0) fail("Writing");
      if (::rename(written_.c_str(), file_.c_str()) != 0) fail("Renaming");
    }
    ::close(std::exchange(number_, -1));
  }

  // Reads the rest of the file directly into the result, not through the buffer.
  std::string rest() {
    std::string rest(gptr(), egptr());
    setg(nullptr, nullptr, nullptr);
    size_t filled = rest.size();
    struct stat status{};
    rest.resize(filled + (::fstat(number_, &status) == 0 ? static_cast<size_t>(status.st_size) : 0) + 1);
    while (const size_t count = read(rest.data() + filled, rest.size() - filled)) {
      filled += count;
      if (filled == rest.size()) rest.resize(2 * filled);
    }
    rest.resize(filled);
    return rest;
  }

protected:
  int_type underflow() override {
    const size_t count = read(buffer_.data(), buffer_.size());
    setg(buffer_.data(), buffer_.data(), buffer_.data() + count);
    return count ? traits_type::to_int_type(buffer_[0]) : traits_type::eof();
  }

  int_type overflow(int_type next) override {
    writeOut();
    if (!traits_type::eq_int_type(next, traits_type::eof())) sputc(traits_type::to_char_type(next));
    return traits_type::not_eof(next);
  }

  std::streamsize xsputn(const char* bytes, std::streamsize count) override {
    if (count < epptr() - pptr()) return std::streambuf::xsputn(bytes, count);
    writeOut();
    write({bytes, static_cast<size_t>(count)});
    return count;
  }

  int sync() override {
    writeOut();
    return 0;
  }

private:
  size_t read(char* to, size_t most) {
    for (;;) {
      const ssize_t count = ::read(number_, to, most);
      if (count >= 0) return static_cast<size_t>(count);
      if (errno != EINTR) fail("Reading");
    }
  }

  void writeOut() {
    const std::string_view waiting(pbase(), static_cast<size_t>(pptr() - pbase()));
    setp(buffer_.data(), buffer_.data() + buffer_.size());
    write(waiting);
  }

  void write(std::string_view bytes) {
    while (!bytes.empty()) {
      const ssize_t count = ::write(number_, bytes.data(), bytes.size());
      if (count > 0)
        bytes.remove_prefix(static_cast<size_t>(count));
      else if (errno != EINTR)
        fail("Writing");
    }
  }

  [[noreturn]] void fail(const char* doing) const {
    throw Error("{} {}: {}", doing, written_.string(), std::strerror(errno));
  }

  std::filesystem::path file_, written_;
  FileMode mode_;
  int number_ = -1;
  std::array<char, 16384> buffer_;  // for reading or writing: a file is never open for both
};

FileStream::FileStream(std::filesystem::path file, FileMode mode)
    : std::iostream(nullptr), buffer_(std::make_unique<Buffer>(std::move(file), mode)) {
  rdbuf(buffer_.get());
  exceptions(std::ios::badbit);  // passes exceptions of the buffer on to the caller
}

FileStream::~FileStream() = default;

void FileStream::close() { buffer_->close(); }

std::string FileStream::rest() { return buffer_->rest(); }

std::string FileStream::restText() {
  std::string text = rest();
  if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
  return text;
}

std::optional<std::string> readFile(const std::filesystem::path& file) {
  std::error_code error;
  if (!std::filesystem::exists(file, error) && !error) return std::nullopt;
  return FileStream(file, FileMode::Open).rest();
}

void replaceFile(const std::filesystem::path& file, std::string_view content) {
  FileStream stream(file, FileMode::Create);
  stream.write(content.data(), static_cast<std::streamsize>(content.size()));
  stream.close();
}

}  // namespace Ostra
