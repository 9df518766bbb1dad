#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "world/Files.h"

namespace Ostra {

// Accesses files by their full paths. Failures throw exceptions.
class FileHelper {
public:
  static bool Exists(const std::string& path);

  // The Read functions return none if the file's folder doesn't exist. If only the file is missing, they throw.
  static std::optional<std::string> ReadAllText(const std::string& path, FileMode mode);
  static std::optional<std::string> ReadBytes(const std::string& path, FileMode mode);
  // Returns the lines of a text file. Stops at the end of the file, or at a line that starts with a NUL character.
  static std::optional<std::vector<std::string>> ReadLines(const std::string& path, FileMode mode);

  // Does nothing. Configuration files are installed with the client and must not be changed.
  static void WriteAllText(const std::string& path, std::string_view text, FileMode mode) {}
  static void WriteBytes(const std::string& path, std::string_view bytes, FileMode mode);
  static void WriteLinesText(const std::string& path, const std::vector<std::string>& lines, FileMode mode);

  // Total size of all files in a folder, or the size of a file.
  static uint64_t GetDirectorySize(const std::string& path);
  static uint64_t FileSize(const std::string& path);
};

}  // namespace Ostra
