#pragma once

#include <filesystem>
#include <iostream>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace Ostra {

std::optional<std::string> readFile(const std::filesystem::path& file);  // none when there is no such file

// The new content takes the place of the old one only when it is whole and on the disk: whatever happens in between,
// one of the two is there. Missing folders are made.
void replaceFile(const std::filesystem::path& file, std::string_view content);

enum class FileMode {
  Open,    // reads what is there
  Create,  // writes a new one
  Append
};

// A file that is read or written piece by piece, front to back. Each failure throws and names the file. A created one
// takes its place, as above, only when it is closed; one that is dropped before leaves no trace.
class FileStream : public std::iostream {
public:
  FileStream(std::filesystem::path file, FileMode mode);
  ~FileStream() override;

  void close();
  std::string rest();      // from here to the end
  std::string restText();  // the same without a byte-order mark

private:
  class Buffer;
  std::unique_ptr<Buffer> buffer_;
};

}  // namespace Ostra
