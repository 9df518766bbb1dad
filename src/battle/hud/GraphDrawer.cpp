#include "hud/GroundMark.h"

#include "resources/Resources.h"

namespace Ostra {

void GroundMark::onCreated() {
  TriangleDrawer::onCreated();
  const Ref<MeshRenderer> renderer = component<MeshRenderer>();
  renderer->castsShadow = renderer->receivesShadow = false;
  if (const auto material = loadResource<Material>("Materials/SceneHoldArea"))
    renderer->setMaterial(std::make_shared<Material>(*material));
  SetColor(color);
}

void GroundMark::clear() {
  vertices_.clear();
  triangles_.clear();
  show();
}

void GroundMark::addQuad(vec3 a, vec3 b, vec3 c, vec3 d) {
  const auto first = static_cast<int32_t>(vertices_.size());
  for (const vec3 corner : {a, b, c, d}) vertices_.push_back(transform().toLocal(corner));
  for (const int32_t corner : {0, 1, 2, 0, 2, 3}) triangles_.push_back(first + corner);
}

void GroundMark::addSector(vec3 middle, float inner, float outer, vec3 direction, float angle) {
  constexpr float kStep = 10;  // degrees
  const int32_t steps = std::max(toInt(angle / kStep), 1);
  const float start = std::atan2(direction.x, direction.z) - glm::radians(angle) / 2;
  const auto at = [&](int32_t step, float radius) {
    const float way = start + glm::radians(angle) * static_cast<float>(step) / static_cast<float>(steps);
    return middle + vec3(std::sin(way), 0, std::cos(way)) * radius;
  };
  for (int32_t i = 0; i < steps; ++i) addQuad(at(i, inner), at(i, outer), at(i + 1, outer), at(i + 1, inner));
}

void GroundMark::addBand(vec3 from, vec3 direction, float width, float length) {
  const vec3 side = vec3(direction.z, 0, -direction.x) * (width / 2), way = direction * length;
  addQuad(from - side, from - side + way, from + side + way, from + side);
}

const Described<GroundMark, TriangleDrawer> kGroundMark = Members<&GroundMark::color>{};

}  // namespace Ostra
