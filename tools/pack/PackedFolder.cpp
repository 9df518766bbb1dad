#include "PackedFolder.h"

#include <fmt/format.h>

#include <set>
#include <vector>

#include "world/Files.h"

namespace fs = std::filesystem;

namespace {

const fs::path kVersion = "VersionData.txt";
const fs::path kState = "PackedState.txt";  // the result of state() after the last write()

}  // namespace

std::string listFiles(const fs::path& folder) {
  std::set<std::string> lines;
  for (const fs::directory_entry& file : fs::recursive_directory_iterator(folder))
    if (file.is_regular_file() && file.path().filename() != kState)
      lines.insert(fmt::format("{} {} {}\n", file.path().lexically_relative(folder).string(), file.file_size(),
          file.last_write_time().time_since_epoch().count()));
  std::string list;
  for (const std::string& line : lines) list += line;
  return list;
}

std::string PackedFolder::state() const { return source_ + listFiles(folder_); }

bool PackedFolder::isUpToDate() const {
  const auto written = Ostra::readFile(folder_ / kState);
  return written && *written == state();
}

// VersionData.txt is written after the assets, because clients download the version that it announces.
void PackedFolder::write(const std::map<fs::path, std::string>& files) const {
  fs::remove(folder_ / kState);  // if writing is interrupted, the folder isn't up to date
  for (const auto& [place, content] : files)
    if (place != kVersion) Ostra::replaceFile(folder_ / place, content);
  std::vector<fs::path> removed;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder_ / "gameassets"))
    if (entry.is_regular_file() && !files.contains(entry.path().lexically_relative(folder_)))
      removed.push_back(entry.path());
  for (const fs::path& file : removed) fs::remove(file);
  Ostra::replaceFile(folder_ / kVersion, files.at(kVersion));
  Ostra::replaceFile(folder_ / kState, state());
}
