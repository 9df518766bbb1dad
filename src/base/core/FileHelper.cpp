#include "core/FileHelper.h"

#include <sstream>

namespace Ostra {

namespace {

namespace fs = std::filesystem;

bool hasFolder(const std::string& file) {
  const fs::path folder = fs::path(file).parent_path();
  return folder.empty() || fs::is_directory(folder);
}

}  // namespace

bool FileHelper::Exists(const std::string& path) { return fs::exists(path) && !fs::is_directory(path); }

std::optional<std::string> FileHelper::ReadAllText(const std::string& path, FileMode mode) {
  if (!hasFolder(path)) return std::nullopt;
  return FileStream(path, mode).restText();
}

std::optional<std::string> FileHelper::ReadBytes(const std::string& path, FileMode mode) {
  if (!hasFolder(path)) return std::nullopt;
  return FileStream(path, mode).rest();
}

std::optional<std::vector<std::string>> FileHelper::ReadLines(const std::string& path, FileMode mode) {
  std::optional<std::string> text = ReadAllText(path, mode);
  if (!text) return std::nullopt;
  std::vector<std::string> lines;
  std::istringstream rest(std::move(*text));
  for (std::string line; rest.peek() > 0 && std::getline(rest, line);) {
    if (line.ends_with('\r')) line.pop_back();
    lines.push_back(std::move(line));
  }
  return lines;
}

void FileHelper::WriteBytes(const std::string& path, std::string_view bytes, FileMode mode) {
  FileStream file(path, mode);
  file << bytes;
  file.close();
}

void FileHelper::WriteLinesText(const std::string& path, const std::vector<std::string>& lines, FileMode mode) {
  FileStream file(path, mode);
  for (const std::string& line : lines) file << line << '\n';
  file.close();
}

uint64_t FileHelper::GetDirectorySize(const std::string& path) {
  if (!fs::is_directory(path)) return FileSize(path);
  uint64_t size = 0;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(path))
    if (entry.is_regular_file()) size += entry.file_size();
  return size;
}

uint64_t FileHelper::FileSize(const std::string& path) { return fs::file_size(path); }

}  // namespace Ostra
