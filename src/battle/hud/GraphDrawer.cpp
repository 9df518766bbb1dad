#include "hud/GraphDrawer.h"

#include "resources/Resources.h"

namespace Ostra {

namespace {

vec3 onCircle(float degrees, float radius) {
  const float angle = glm::radians(degrees);
  return {std::sin(angle) * radius, 0, std::cos(angle) * radius};
}

}  // namespace

void GraphDrawer::onCreated() {
  TriangleDrawer::onCreated();
  const Ref<MeshRenderer> renderer = component<MeshRenderer>();
  renderer->castsShadow = renderer->receivesShadow = false;
  if (const auto material = loadResource<Material>("Materials/SceneHoldArea"))
    renderer->setMaterial(std::make_shared<Material>(*material));
  SetColor(color);
}

void GraphDrawer::DrawFan(float angle, float radius, int32_t precision) {
  constexpr float kStep = 10;      // degrees per step; each step consists of four triangles
  constexpr int32_t kMost = 1440;  // maximum number of triangles, also if a script passes a higher `precision`
  if (precision == 0) precision = 4 * toInt(std::ceil(std::min(angle, 360.0f) / kStep));
  precision = std::min(precision, kMost);
  std::vector<vec3> vertices{vec3(0)};
  std::vector<int32_t> triangles;
  for (int32_t i = 0; i <= precision; ++i)
    vertices.push_back(onCircle(angle * static_cast<float>(i) / static_cast<float>(precision) - angle / 2, radius));
  for (int32_t i = 0; i < precision; ++i) triangles.insert(triangles.end(), {0, i + 1, i + 2});
  Rebuild(std::move(vertices), std::move(triangles));
}

void GraphDrawer::DrawRing(float radius, float width) {
  constexpr int32_t kSteps = 72;
  std::vector<vec3> vertices;
  std::vector<int32_t> triangles;
  for (int32_t i = 0; i <= kSteps; ++i) {
    const float angle = 360.0f * static_cast<float>(i) / kSteps;
    vertices.insert(vertices.end(), {onCircle(angle, radius - width), onCircle(angle, radius)});
    if (const int32_t at = 2 * i; i < kSteps)
      triangles.insert(triangles.end(), {at, at + 1, at + 2, at + 2, at + 1, at + 3});
  }
  Rebuild(std::move(vertices), std::move(triangles));
}

void GraphDrawer::DrawRect(float w, float h) {
  Rebuild({{-w / 2, 0, 0}, {-w / 2, 0, h}, {w / 2, 0, 0}, {w / 2, 0, h}}, {0, 1, 2, 2, 1, 3});
}

void GraphDrawer::SetParent(Ref<Object> parent) {
  object().setParent(parent);
  transform().reset();
}

void GraphDrawer::SetPosition(vec3 position, bool isLocal) {
  if (isLocal)
    transform().setLocalPosition(position);
  else
    transform().setPosition(position);
}

void GraphDrawer::SetRotation(vec3 degrees, bool isLocal) {
  if (isLocal)
    transform().setLocalAngles(degrees);
  else
    transform().setAngles(degrees);
}

const MemberTable<GraphDrawer, TriangleDrawer> kGraphDrawer =
    Members<&GraphDrawer::color, &GraphDrawer::DrawFan, &GraphDrawer::DrawRing, &GraphDrawer::DrawRect,
        &GraphDrawer::SetParent, &GraphDrawer::SetPosition, &GraphDrawer::SetRotation>{};

}  // namespace Ostra
