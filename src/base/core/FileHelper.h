#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "world/Files.h"

namespace Ostra {

// Accesses files by their full paths. Failures throw, and so does a missing file. If even the file's folder is missing,
// the functions that read return none.
class FileHelper {
public:
  static bool Exists(const std::string& path);

  static std::optional<std::string> ReadAllText(const std::string& path, FileMode mode);
  static std::optional<std::string> ReadBytes(const std::string& path, FileMode mode);
  // Returns the lines up to the end, or up to a line that starts with a NUL character.
  static std::optional<std::vector<std::string>> ReadLines(const std::string& path, FileMode mode);

  // Does nothing: the settings that use it are installed with the client and must not be changed.
  static void WriteAllText(const std::string& path, std::string_view text, FileMode mode) {}
  static void WriteBytes(const std::string& path, std::string_view bytes, FileMode mode);
  static void WriteLinesText(const std::string& path, const std::vector<std::string>& lines, FileMode mode);

  // Total size of all files in a folder, or the size of a file.
  static uint64_t GetDirectorySize(const std::string& path);
  static uint64_t FileSize(const std::string& path);
};

}  // namespace Ostra
