#include <gmock/gmock.h>

#include <filesystem>
#include <regex>

#include "world/Files.h"

namespace Ostra {

// JSON objects also accept texts as keys. A misspelt text would read nothing, or create a new member.
TEST(ServiceKeys, MembersAreAccessedByConstants) {
  const std::regex access(R"re((\[|contains\(|erase\()"\w+")re");
  for (const auto& file : std::filesystem::recursive_directory_iterator("tools/service")) {
    const std::string extension = file.path().extension();
    if (extension != ".cpp" && extension != ".h") continue;
    const std::string source = readFile(file.path()).value();
    std::smatch found;
    EXPECT_FALSE(std::regex_search(source, found, access))
        << file.path() << ": " << found.str() << " is a plain text. Use a constant of tools/service/Keys.h.";
  }
}

}  // namespace Ostra
