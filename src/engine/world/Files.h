#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace Ostra {

std::optional<std::string> readFile(const std::filesystem::path& file);  // none when there is no such file

// The new content takes the place of the old one only when it is whole and on the disk: whatever happens in between,
// one of the two is there. Missing folders are made.
void replaceFile(const std::filesystem::path& file, std::string_view content);

}  // namespace Ostra
