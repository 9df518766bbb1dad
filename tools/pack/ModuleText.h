#pragma once

#include <filesystem>
#include <string>

// The script module as one text: each file of the folder behind a line with its name.
std::string moduleText(const std::filesystem::path& folder);
