#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "world/Files.h"

namespace Ostra {

// Files by full path, opened as the caller says. What fails throws; a missing folder is none.
class FileHelper {
public:
  static bool Exists(const std::string& path);

  static std::optional<std::string> ReadAllText(const std::string& path, FileMode mode);
  static std::optional<std::string> ReadBytes(const std::string& path, FileMode mode);
  // Up to the end, or to a line that begins with a NUL character.
  static std::optional<std::vector<std::string>> ReadLines(const std::string& path, FileMode mode);

  // Settings that would save themselves through this are installed with the client: nothing is written.
  static void WriteAllText(const std::string& path, std::string_view text, FileMode mode) {}
  static void WriteBytes(const std::string& path, std::string_view bytes, FileMode mode);
  static void WriteLinesText(const std::string& path, const std::vector<std::string>& lines, FileMode mode);

  static uint64_t GetDirectorySize(const std::string& path);  // of all files in it; of a file, its own
  static uint64_t FileSize(const std::string& path);
};

}  // namespace Ostra
