#include <cstdio>
#include <ranges>

#include "PackedFolder.h"
#include "Packing.h"
#include "ScriptSigner.h"
#include "assets/ScriptSignature.h"
#include "resources/Resources.h"
#include "values/Json.h"
#include "world/Files.h"
#include "world/World.h"

namespace {

namespace fs = std::filesystem;

// Identifies what the packed files are made from: the content, this program, and the key that signs the scripts.
std::string sourceOf(const Packing& packing) {
  const fs::directory_entry program("/proc/self/exe");
  return fmt::format("{} {} {}\n{}", program.file_size(), program.last_write_time().time_since_epoch().count(),
      packing.signer ? packing.signer->publicKey() : "", listFiles(packing.content));
}

// Clients run downloaded scripts only if they are signed with the key that belongs to their `ScriptKey`.
void checkKey(const Packing& packing) {
  const std::string source = "resources/GameConfig.json";
  const Ostra::Json config = Ostra::parseJson(Ostra::readFile(packing.content / source).value_or("{}"), source);
  const auto* const scriptKey = config.as_object().if_contains("ScriptKey");
  if (!scriptKey) return;
  if (!packing.signer)
    fmt::print(stderr, "The scripts aren't signed: clients that download them will run their installed scripts\n");
  else if (!Ostra::isSignedScript("", "", packing.signer->sign("", ""), Ostra::jsonText(*scriptKey)))
    throw Ostra::Error("{}: the ScriptKey doesn't belong to the key that signs the scripts", source);
}

// Prints the first faults. The others are often consequences of these.
void print(const std::vector<std::string>& faults) {
  constexpr size_t kMost = 20;
  for (const std::string& fault : faults | std::views::take(kMost)) fmt::print(stderr, "{}\n", fault);
  if (faults.size() > kMost) fmt::print(stderr, "... and {} more\n", faults.size() - kMost);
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
  // Errors in the log are faults, too. Most steps report theirs, with the name of the file.
  std::vector<std::string> logged;
  const auto listening = Ostra::Log::listen(Ostra::Log::From::MainThread, [&](const Ostra::LogLine& line) {
    if (line.kind != Ostra::LogKind::Log) logged.push_back(line.text);
  });
  Ostra::Log::setPrinting(false);
  try {
    if (argc == 4) {
      const auto signer = std::make_shared<ScriptSigner>(argv[3]);
      packing.signer = signer;
      fmt::print("Clients need this ScriptKey: {}\n", signer->publicKey());
    }
    const PackedFolder packed(argv[2], sourceOf(packing));
    if (packed.isUpToDate()) return 0;
    fmt::print(stderr, "Packing {}\n", argv[1]);
    checkKey(packing);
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
    checkService(packing);
    packAssets(packing);
    packVersion(packing);
    for (const std::string& error : logged)
      if (std::ranges::none_of(
              packing.faults, [&](const std::string& fault) { return fault.find(error) != fault.npos; }))
        packing.fault(error);
    print(packing.faults);
    if (!packing.faults.empty()) {
      fmt::print(
          stderr, "{} fault{}: nothing was packed\n", packing.faults.size(), packing.faults.size() == 1 ? "" : "s");
      return 1;
    }
    packed.write(packing.files);
  } catch (const std::exception& error) {
    print(packing.faults);
    fmt::print(stderr, "Packing {} failed: {}\n", argv[1], error.what());
    return 1;
  }
}
