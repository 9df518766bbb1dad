#pragma once

#include <array>
#include <compare>

namespace Ostra {

class Texture;

// Baked light: a picture of the ground from above that contains the fraction of light at each place. Upright surfaces
// use the light of the ground in front of them.
struct BakedLight {
  const Texture* picture = nullptr;
  // Converts the x and z of a vertex in mesh space to a position in the picture. The first two numbers scale them, the
  // last two are added.
  std::array<float, 4> place{1, 1, 0, 0};

  friend auto operator<=>(const BakedLight&, const BakedLight&) = default;
};

}  // namespace Ostra
