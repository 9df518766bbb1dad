#pragma once

#include <vector>

#include "core/SceneComponents.h"

namespace Ostra {

// Draws a coloured shape on the ground, such as the range of a skill or the area that it covers. Its object is the
// centre of the shape, or the point from which the shape extends forwards.
class GraphDrawer : public TriangleDrawer {
public:
  Color color{1, 1, 1, 0.3f};

  void onCreated() override;
  // Each function replaces the previous shape. `angle`: full opening in degrees. `precision`: number of triangles; 0:
  // chosen automatically.
  void DrawFan(float angle, float radius, int32_t precision = 0);
  void DrawRing(float radius, float width);  // radius: distance from the centre to the outer edge
  void DrawRect(float w, float h);
  void SetParent(Ref<Object> parent);  // also moves the object to its parent's position
  void SetPosition(vec3 position, bool isLocal);
  void SetRotation(vec3 degrees, bool isLocal);
};

}  // namespace Ostra
