#pragma once

#include <filesystem>
#include <iostream>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Ostra {

std::optional<std::string> readFile(const std::filesystem::path& file);  // none if the file doesn't exist

// Replaces a file atomically: the new content takes its place only after it was completely written to the disk. Missing
// folders are created.
void replaceFile(const std::filesystem::path& file, std::string_view content);

enum class FileMode {
  Open,    // reads an existing file
  Create,  // writes a new file; close() replaces an existing file by it
  Append   // creates the file if it is missing
};

// A file that is read or written sequentially. Each failure throws an error that names the file. Call close() after
// writing. Without it, a file written with FileMode::Create is discarded, and the end of an appended text may be lost.
class FileStream : public std::iostream {
public:
  FileStream(std::filesystem::path file, FileMode mode);
  ~FileStream() override;

  void close();
  std::string rest();      // from the current position to the end
  std::string restText();  // rest() without the byte order mark

private:
  class Buffer;
  std::unique_ptr<Buffer> buffer_;
};

}  // namespace Ostra
