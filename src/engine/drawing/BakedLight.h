#pragma once

#include <array>
#include <compare>

namespace Ostra {

class Texture;

// Light that was computed in advance. The picture shows the ground from above, and its brightness is the fraction of
// light at each place. Upright surfaces use the light of the ground in front of them.
struct BakedLight {
  const Texture* picture = nullptr;
  // Converts x and z of a vertex to a position (u, v) in the picture. u = x * place[0] + place[2]; v = z * place[1] +
  // place[3].
  std::array<float, 4> place{1, 1, 0, 0};

  friend auto operator<=>(const BakedLight&, const BakedLight&) = default;
};

}  // namespace Ostra
