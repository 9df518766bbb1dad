#pragma once

#include <vector>

#include "core/SceneComponents.h"

namespace Ostra {

// Shapes on the ground, in one colour: how far a skill reaches, and whom it would hit.
class GroundMark : public TriangleDrawer {
public:
  Color color{1, 1, 1, 0.3f};

  void onCreated() override;
  void clear();
  // A part of a ring; a disc when nothing is left out in its middle. The angle is that from edge to edge, in degrees.
  void addSector(vec3 middle, float inner, float outer, vec3 direction = {0, 0, 1}, float angle = 360);
  void addBand(vec3 from, vec3 direction, float width, float length);
  void show() { Rebuild(vertices_, triangles_); }

private:
  std::vector<vec3> vertices_;
  std::vector<int32_t> triangles_;

  void addQuad(vec3 a, vec3 b, vec3 c, vec3 d);
};

}  // namespace Ostra
