#pragma once

#include <vector>

#include "core/SceneComponents.h"

namespace Ostra {

// A shape on the ground, in one colour: how far a skill reaches, and what it covers. It lies around its object, or
// ahead of it.
class GraphDrawer : public TriangleDrawer {
public:
  Color color{1, 1, 1, 0.3f};

  void onCreated() override;
  // Each in place of what was there. Angles go from edge to edge, in degrees.
  void DrawFan(float angle, float radius, int32_t precision = 0);  // of so many triangles; 0: as many as it needs
  void DrawRing(float radius, float width);                        // to its outer edge
  void DrawRect(float w, float h);
};

}  // namespace Ostra
