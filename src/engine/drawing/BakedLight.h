#pragma once

#include <array>
#include <compare>

namespace Ostra {

class Texture;

// Light that was reckoned beforehand, as a picture of the ground from above: it tells how much of all light gets to
// each place. What stands upright takes what falls before it.
struct BakedLight {
  const Texture* picture = nullptr;
  std::array<float, 4> place{1, 1, 0, 0};  // x and z of the mesh, scaled by the first two and moved by the others

  friend auto operator<=>(const BakedLight&, const BakedLight&) = default;
};

}  // namespace Ostra
