#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "viewmodels/Offer.h"
#include "world/Global.h"

namespace Ostra {

// What can be put into the stage that is being drawn, and the stages that there are, ready to be shown.
struct StagePalette {
  // "Buildings", "Heroes", "Obstacles", "Decorations" or "Stages".
  static std::vector<Offer> of(const std::string& kind);
  static void take(const std::string& kind, const std::string& tid);  // into the scene; a stage is opened
  static void remove();                                               // what is selected

  static std::string name();                  // of the stage that is being drawn
  static void save(const std::string& name);  // the next ./run packs it
  static Global<std::filesystem::path> Folder;
};

}  // namespace Ostra
