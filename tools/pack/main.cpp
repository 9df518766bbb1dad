#include <cstdio>

#include "Packing.h"
#include "ScriptSigner.h"
#include "resources/Resources.h"
#include "world/Files.h"
#include "world/World.h"

namespace {

namespace fs = std::filesystem;

// Writes the files, and deletes the assets that are no longer part of the content. VersionData.txt is written last,
// because its time shows whether the package is complete and up to date.
void writePackage(const std::map<fs::path, std::string>& files, const fs::path& target) {
  const fs::path version = "VersionData.txt";
  for (const auto& [place, content] : files)
    if (place != version) Ostra::replaceFile(target / place, content);
  std::vector<fs::path> removed;
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(target / "gameassets"))
    if (entry.is_regular_file() && !files.contains(entry.path().lexically_relative(target)))
      removed.push_back(entry.path());
  for (const fs::path& file : removed) fs::remove(file);
  Ostra::replaceFile(target / version, files.at(version));
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 3 && argc != 4) {
    fmt::print(stderr,
        "Usage: pack CONTENT PACKED [KEY]\n\nKEY is a file with a private key (PEM), which signs the scripts. "
        "Clients run downloaded scripts only if they are signed.\n");
    return 2;
  }
  const Ostra::World world;
  Packing packing{argv[1]};
  try {
    if (argc == 4) {
      const auto signer = std::make_shared<ScriptSigner>(argv[3]);
      packing.signer = signer;
      fmt::print("Clients need this ScriptKey: {}\n", signer->publicKey());
    }
    // Icons and light maps need the models in this folder.
    Ostra::service<Ostra::Resources>().add(std::make_unique<Ostra::FolderSource>(packing.content / "resources"));
    packTables(packing);
    const bool areTablesValid = packing.faults.empty();
    packModels(packing);
    packIcons(packing);
    packSounds(packing);
    packMaps(packing);
    packLight(packing);
    packModule(packing);
    packScripts(packing);
    if (areTablesValid) {  // these steps use the tables, and would report the same faults again for each use
      packSkills(packing);
      packStrengths(packing);
      packStages(packing);
    }
    packAssets(packing);
    packVersion(packing);
    for (const std::string& fault : packing.faults) fmt::print(stderr, "{}\n", fault);
    if (!packing.faults.empty()) {
      fmt::print(stderr, "{} faults: nothing was packed\n", packing.faults.size());
      return 1;
    }
    writePackage(packing.files, argv[2]);
  } catch (const std::exception& error) {
    fmt::print(stderr, "Packing {} failed: {}\n", argv[1], error.what());
    return 1;
  }
}
