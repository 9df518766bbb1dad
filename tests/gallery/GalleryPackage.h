#pragma once

#include <filesystem>

namespace Ostra {

// Provides the packed archives that the gallery needs, such as icons, sounds, a model and the script module. They exist
// as long as this object.
class GalleryPackage {
public:
  GalleryPackage();
  ~GalleryPackage();

private:
  std::filesystem::path folder_;
};

}  // namespace Ostra
