#pragma once

#include <optional>
#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// Computes where two lines cross.
struct Line {
  // Returns the point where the line through p1 and p2 crosses the line through p3 and p4, seen from above. The height
  // of the point is taken from the first line. If the lines are parallel, returns none.
  static std::optional<vec3> GetCrossPointY(vec3 p1, vec3 p2, vec3 p3, vec3 p4);
};

// Draws separate lines in one colour, such as the borders of areas or a grid.
class LineDrawer : public Renderer {
public:
  bool m_draw = true;
  float width = 0.07f;

  // Sets the lines to draw: two points for each line, in world coordinates.
  void SetVertices(std::vector<vec3> vertices) { vertices_ = std::move(vertices); }
  void SetVertices(std::vector<vec3> vertices, std::shared_ptr<Material> material);
  void Clear() { vertices_.clear(); }
  const std::vector<vec3>& Vertices() const { return vertices_; }
  void SetColor(Color color);
  bool Active() const { return enabled(); }
  void Active(bool active) { setEnabled(active); }

  void onCreated() override;
  void collect(std::vector<DrawItem>& items) override;

private:
  Color color_;
  std::vector<vec3> vertices_;
};

// Draws a wide, translucent band from point to point, such as the outline of the area where troops can be deployed. The
// band lies 0.2 above `GameMapRoot::DropRange`.
class GroupLineRender : public Component {
public:
  void ShowLiner(const std::vector<vec2>& lpoint);

private:
  std::vector<Ref<LineRenderer>> lineRenderList;  // one for each section between two points; unused ones are hidden
};

}  // namespace Ostra
