#pragma once

#include <vector>

#include "core/SceneComponents.h"

namespace Ostra {

// A coloured shape on the ground, such as the range of a skill or the area that it covers. It lies around its object or
// ahead of it.
class GraphDrawer : public TriangleDrawer {
public:
  Color color{1, 1, 1, 0.3f};

  void onCreated() override;
  // Each function replaces the previous shape. `angle` is the full opening in degrees, and `precision` is the number of
  // triangles; 0: chosen automatically.
  void DrawFan(float angle, float radius, int32_t precision = 0);
  void DrawRing(float radius, float width);  // radius: of the outer edge
  void DrawRect(float w, float h);
};

}  // namespace Ostra
