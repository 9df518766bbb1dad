#pragma once

#include <optional>
#include <vector>

#include "drawing/Renderer.h"

namespace Ostra {

// Lines in the plane of the ground.
struct Line {
  // Where the line through p1 and p2 meets that through p3 and p4, as far up as the first is there. None when they run
  // side by side.
  static std::optional<vec3> GetCrossPointY(vec3 p1, vec3 p2, vec3 p3, vec3 p4);
};

// Draws separate lines in one colour: borders of areas, a grid.
class LineDrawer : public Renderer {
public:
  bool m_draw = true;
  float width = 0.07f;

  void SetVertices(std::vector<vec3> vertices) { vertices_ = std::move(vertices); }  // of the world, two for each line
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

// A yellow line from point to point, just above the drop range.
class GroupLineRender : public Component {
public:
  void ShowLiner(const std::vector<vec2>& lpoint);

private:
  std::vector<Ref<LineRenderer>> lineRenderList;  // one for each stretch; those that are too many are hidden
};

}  // namespace Ostra
