#pragma once

#include <filesystem>
#include <string>

// Returns the script module as one text. Each file follows a line with its name.
std::string moduleText(const std::filesystem::path& folder);
