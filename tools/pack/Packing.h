#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "world/Files.h"
#include "world/Log.h"

class ScriptSigner;
class TsvTable;

// Turns the folder content/ into the files that the client reads. Each fault in the content is reported with its place.
// If there is a fault, nothing is written.
struct Packing {
  std::filesystem::path content;
  // Generated files, with paths as in content/. packAssets replaces them by the archives that the packer writes.
  std::map<std::filesystem::path, std::string> files;
  std::shared_ptr<const ScriptSigner> signer;  // signs scripts for downloads; null: they aren't signed
  // Assets that tables, skills or the client's code refer to, such as "HeroIcon/NAME". The value is the place of the
  // first reference, for error messages.
  std::map<std::string, std::string> named;
  std::vector<std::string> faults;
  std::map<std::string, std::shared_ptr<TsvTable>> tables;  // tables by name; some steps add computed values to them

  void fault(std::string what) {
    if (std::ranges::find(faults, what) == faults.end()) faults.push_back(std::move(what));
  }
  // Returns the text of a file in `content`. If the file is missing, that is a fault, and the text is empty.
  std::string read(const std::filesystem::path& file) {
    std::optional<std::string> text = Ostra::readFile(content / file);
    if (!text) fault(fmt::format("{} is missing", (content / file).string()));
    return std::move(text).value_or("");
  }
  // Until the result is released, each error or warning that is logged is a fault. The log shows most errors only once,
  // so every step that loads models must listen. `place`: the file that is being read.
  [[nodiscard]] std::shared_ptr<void> listen(std::string place) {
    return Ostra::Log::listen(
        Ostra::Log::From::MainThread, [this, place = std::move(place)](const Ostra::LogLine& line) {
          if (line.kind != Ostra::LogKind::Log) fault(fmt::format("{}: {}", place, line.text));
        });
  }
  void take(const TsvTable& table);  // packs the table and replaces its earlier version
};

// One function for each kind of content, called by main() in this order.
void packTables(Packing& packing);
void packModels(Packing& packing);
void packIcons(Packing& packing);  // call it after packModels, because some icons show models
void packSounds(Packing& packing);
void packMaps(Packing& packing);
void packLight(Packing& packing);  // light maps for the ground of maps
void packModule(Packing& packing);
void packScripts(Packing& packing);
void packSkills(Packing& packing);  // checks each skill by casting it; also loads all tables for the following steps
void packStrengths(Packing& packing);
void packStages(Packing& packing);    // enemies of the game modes
void checkService(Packing& packing);  // the data of the local service, which isn't packed
void packAssets(Packing& packing);    // packs GameAssets/ and resources/, with the files that other steps generated
void packVersion(Packing& packing);   // lists all assets, so that clients can find out what an update changed
