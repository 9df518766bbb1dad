#pragma once

#include <filesystem>

namespace Ostra {

// What the game reads from packed archives (icons, sounds, a model, the script module), for as long as this lives.
class Package {
public:
  Package();
  ~Package();

private:
  std::filesystem::path folder_;
};

}  // namespace Ostra
