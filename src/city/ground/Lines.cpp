#include "ground/Lines.h"

#include "ground/GameMapRoot.h"
#include "resources/Resources.h"

namespace Ostra {

std::optional<vec3> Line::GetCrossPointY(vec3 p1, vec3 p2, vec3 p3, vec3 p4) {
  const float d = (p1.z - p2.z) * (p4.x - p3.x) - (p1.x - p2.x) * (p4.z - p3.z);
  if (d == 0) return std::nullopt;
  const float t = ((p4.x - p3.x) * (p4.z - p2.z) - (p4.x - p2.x) * (p4.z - p3.z)) / d;
  return p2 + t * (p1 - p2);
}

void LineDrawer::onCreated() {
  if (!sharedMaterials.empty()) return;
  if (const auto material = loadResource<Material>("Materials/SceneHoldLine"))
    setMaterial(std::make_shared<Material>(*material));
  else
    Log::error("LineDrawer missing Material");
}

void LineDrawer::SetVertices(std::vector<vec3> vertices, std::shared_ptr<Material> material) {
  SetVertices(std::move(vertices));
  setMaterial(std::move(material));
}

void LineDrawer::SetColor(Color color) {
  color_ = color;
  if (const auto own = material()) own->set("_Color", color);
}

void LineDrawer::collect(std::vector<DrawItem>& items) {
  if (!m_draw || sharedMaterials.empty() || vertices_.size() < 2) return;
  const CameraPose& view = service<CameraPose>();
  const std::shared_ptr<Mesh> mesh = frameMesh_.begin();
  for (size_t i = 0; i + 1 < vertices_.size(); i += 2) {
    const vec3 ends[] = {vertices_[i], vertices_[i + 1]};
    const auto first = static_cast<uint32_t>(mesh->vertices.size());
    for (const vec3 end : ends) {
      const vec3 sight = view.orthographic ? view.forward : end - view.position;
      vec3 side = glm::cross(sight, ends[1] - ends[0]);
      side *= width / 2 / std::max(glm::length(side), 1e-6f);
      mesh->vertices.push_back({.position = end - side, .normal = -view.forward});
      mesh->vertices.push_back({.position = end + side, .normal = -view.forward});
    }
    for (const uint32_t corner : {0, 1, 3, 0, 3, 2}) mesh->indices.push_back(first + corner);
  }
  items.push_back({.mesh = mesh, .material = shownMaterial()});
}

void GroupLineRender::ShowLiner(const std::vector<vec2>& lpoint) {
  constexpr float kAbove = 0.2f, kWidth = 1.2f;
  constexpr Color kLamplight{1, 0.87f, 0.55f, 0.5f};
  const float height = GameMapRoot::Instance()->DropRange->transform.position().y + kAbove;
  for (const Ref<LineRenderer>& line : lineRenderList) line->object().setActive(false);
  for (size_t i = 0; i + 1 < lpoint.size(); ++i) {
    if (i == lineRenderList.size()) {
      const Ref<LineRenderer> made = makeObject("RectLine" + std::to_string(i), object())->add<LineRenderer>();
      made->sharedMaterials = {loadResource<Material>("Materials/FieldEdge")};
      made->width = made->endWidth = kWidth;
      made->color = made->endColor = kLamplight;
      lineRenderList.push_back(made);
    }
    LineRenderer& line = *lineRenderList[i];
    line.points = {{lpoint[i].x, height, lpoint[i].y}, {lpoint[i + 1].x, height, lpoint[i + 1].y}};
    line.object().setActive(true);
  }
}

const MemberTable<LineDrawer, Renderer> kLineDrawer = Members<&LineDrawer::m_draw, &LineDrawer::width,
    taking<std::vector<vec3>, std::shared_ptr<Material>>(&LineDrawer::SetVertices), &LineDrawer::Clear,
    &LineDrawer::SetColor, taking<>(&LineDrawer::Active), taking<bool>(&LineDrawer::Active)>{};
const MemberTable<GroupLineRender> kGroupLineRender = Members<&GroupLineRender::ShowLiner>{};

}  // namespace Ostra
