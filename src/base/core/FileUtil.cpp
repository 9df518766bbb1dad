#include "core/FileUtil.h"

#include <algorithm>
#include <regex>

namespace Ostra::GenUtil::Util {

namespace fs = std::filesystem;

bool FileUtil::DeleteFile(const std::string& path) {
  return guard([&] {
    if (fs::is_directory(path)) throw Error("Deleting {}: it is a folder", path);
    fs::remove(path);
    return true;
  });
}

bool FileUtil::WriteFile(const std::string& path, std::optional<std::string_view> content) {
  return content && guard([&] {
    replaceFile(path, *content);
    return true;
  });
}

std::optional<std::string> FileUtil::ReadFile(const std::string& path) {
  std::optional<std::string> text;
  OpenFile(path, [&](FileStream& file) { text = file.restText(); });
  return text;
}

std::string FileUtil::GetDirParent(const std::string& folder) {
  return folder.size() < 2 ? "" : folder.substr(0, folder.rfind('/', folder.size() - 2) + 1);
}

std::string FileUtil::GetFileParent(const std::string& file) { return file.substr(0, file.rfind('/') + 1); }

std::string FileUtil::CombinePath(const std::string& first, const std::string& second) {
  const bool plain = first.empty() || second.empty() || first.ends_with('/') || second.starts_with('/');
  return first + (plain ? "" : "/") + second;
}

std::string FileUtil::FormatPath(std::string path, bool isFolder) {
  std::replace(path.begin(), path.end(), '\\', '/');
  if (isFolder && !path.ends_with('/')) path += '/';
  return path;
}

void FileUtil::ForeachFiles(const std::string& folder, const std::string& excluded,
    const std::function<void(const std::string&)>& onFile, const Progress& onProgress) {
  if (!fs::is_directory(folder)) return;
  std::vector<std::string> files;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder))
    if (!entry.is_directory()) files.push_back(FormatPath(entry.path().string(), false));
  std::sort(files.begin(), files.end());

  const std::regex pattern(excluded);
  for (size_t i = 0; i < files.size(); ++i) {
    if (onProgress) onProgress(static_cast<int>(i + 1), static_cast<int>(files.size()), files[i]);
    if (excluded.empty() || !std::regex_search(files[i], pattern)) onFile(files[i]);
  }
}

void FileUtil::ForeachFiles(const std::string& folder, const std::string& outputFolder, const std::string& excluded,
    bool onlyNewer, const std::function<void(const std::string&, const std::string&)>& onFile,
    const Progress& onProgress) {
  const std::string from = FormatPath(folder, true), to = FormatPath(outputFolder, true);
  const auto withOutput = [&](const std::string& input) {
    const std::string output = to + input.substr(from.size());
    if (onlyNewer && fs::exists(output) && fs::last_write_time(output) >= fs::last_write_time(input)) return;
    onFile(input, output);
  };
  ForeachFiles(from, excluded, withOutput, onProgress);
}

void FileUtil::ForeachFiles(const std::string& folder, const std::string& outputFolder, const std::string& excluded,
    bool onlyNewer, const std::function<void(FileStream&, FileStream&)>& onFile, const Progress& onProgress) {
  const auto open = [&](const std::string& input, const std::string& output) { OpenFile(input, output, onFile); };
  ForeachFiles(folder, outputFolder, excluded, onlyNewer, open, onProgress);
}

}  // namespace Ostra::GenUtil::Util
