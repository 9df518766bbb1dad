#include <fstream>
#include <sstream>

#include "WorldTest.h"
#include "world/Files.h"

namespace Ostra {
namespace {

namespace fs = std::filesystem;

// Returns the folders from which a source includes headers, such as "town" for #include "town/Gate.h".
std::vector<std::string> includedFolders(const fs::path& source) {
  constexpr std::string_view kInclude = "#include \"";
  std::vector<std::string> folders;
  std::ifstream file(source);
  for (std::string line; std::getline(file, line);)
    if (line.starts_with(kInclude)) folders.push_back(line.substr(kInclude.size(), line.find('/') - kInclude.size()));
  return folders;
}

}  // namespace

TEST(Folders, FoldersIncludeOnlyEarlierFolders) {
  std::ifstream list("src/folders.txt");
  for (std::string line; std::getline(list, line);) {
    if (line.starts_with('#')) continue;
    const std::string library = line.substr(0, line.find(':'));
    std::istringstream names(line.substr(library.size() + 1));
    const std::vector<std::string> order(std::istream_iterator<std::string>(names), {});
    for (const auto& each : fs::recursive_directory_iterator("src/" + library)) {
      const std::string folder = each.path().lexically_relative("src/" + library).begin()->string();
      if (!each.is_regular_file() || !each.path().extension().string().starts_with('.')) continue;
      if (each.path().parent_path().filename() == library) continue;  // files that all folders of the library share
      // World.cpp creates the objects of a world and updates them, so it may use all folders.
      if (each.path().filename() == "World.cpp") continue;
      const auto own = std::ranges::find(order, folder);
      ASSERT_NE(own, order.end()) << "src/folders.txt doesn't list the folder of " << each.path();
      for (const std::string& included : includedFolders(each.path()))
        EXPECT_LE(std::ranges::find(order, included) == order.end() ? own : std::ranges::find(order, included), own)
            << each.path() << " includes " << included << "/, which is listed after " << folder << "/";
    }
  }
}

}  // namespace Ostra
