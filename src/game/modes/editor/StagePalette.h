#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "viewmodels/Offer.h"
#include "world/Global.h"

namespace Ostra {

// The stages that can be opened in the editor, and the buildings, heroes, obstacles and decorations that can be placed
// on the map.
struct StagePalette {
  // `kind` is "Buildings", "Heroes", "Obstacles", "Decorations" or "Stages".
  static std::vector<Offer> of(const std::string& kind);
  // Places a building, hero, obstacle or decoration on the map, or opens a stage.
  static void take(const std::string& kind, const std::string& tid);
  static void remove();                                               // removes the selected building or hero

  static std::string name();                  // name of the opened stage
  static void save(const std::string& name);  // saves the map in Folder under this name; the next ./run packs it
  static Global<std::filesystem::path> Folder;
};

}  // namespace Ostra
