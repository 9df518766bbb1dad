#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <utility>

// The folder into which `pack` writes the files that the client reads.
class PackedFolder {
public:
  // `source` identifies everything that the packed files are made from. See listFiles().
  PackedFolder(std::filesystem::path folder, std::string source)
      : folder_(std::move(folder)), source_(std::move(source)) {}

  // Returns false if the source or one of the packed files has changed since write().
  bool isUpToDate() const;

  // Writes the files, and deletes the assets that aren't among them.
  void write(const std::map<std::filesystem::path, std::string>& files) const;

private:
  std::string state() const;

  std::filesystem::path folder_;
  std::string source_;
};

// Returns a list with the size and time of each file in the folder. It differs if a file was changed, added or deleted.
std::string listFiles(const std::filesystem::path& folder);
