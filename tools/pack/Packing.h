#pragma once

#include <fmt/format.h>

#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

class ScriptSigner;
class TextTable;

// Turns content/, as people edit it, into the files that the client reads. A faulty file is refused: every fault is
// named with its place, and nothing at all is written.
struct Packing {
  std::filesystem::path content;
  std::map<std::filesystem::path, std::string> files;  // what will be written, by its place below the packed folder
  std::shared_ptr<const ScriptSigner> signer;          // of scripts that are to be downloaded; none: they stay unsigned
  std::map<std::string, std::string> named;  // "HeroIcon/NAME" that tables name, with the first place that does
  std::vector<std::string> faults;
  std::map<std::string, std::shared_ptr<TextTable>> tables;  // by their names, for those who add what they reckon

  void fault(std::string what) { faults.push_back(std::move(what)); }
  void take(const TextTable& table);  // among the files, in place of the one that is there
};

// One function for each kind of content, called by main() in this order.
void packTables(Packing& packing);
void packModels(Packing& packing);
void packIcons(Packing& packing);  // some are pictures of models
void packSounds(Packing& packing);
void packMaps(Packing& packing);
void packLight(Packing& packing);  // that falls on their ground
void packModule(Packing& packing);
void packScripts(Packing& packing);
void packSkills(Packing& packing);  // tries them: from then on all tables are loaded
void packStrengths(Packing& packing);
void packStages(Packing& packing);   // whom the modes fight
void packAssets(Packing& packing);   // and what the others made for GameAssets/
void packVersion(Packing& packing);  // lists all assets, so that a client can tell what an update changed
