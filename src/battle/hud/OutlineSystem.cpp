#include "hud/OutlineSystem.h"

#include <glm/gtc/matrix_transform.hpp>

#include "drawing/Renderer.h"
#include "hud/OnToggleOutline.h"
#include "resources/Resources.h"

namespace Ostra {

void OutlineSystem::SetColor(Color color) {
  if (!outlineMaterial_) outlineMaterial_ = std::make_shared<Material>(*loadResource<Material>("Materials/Outline"));
  outlineMaterial_->set("_Color", color);
}

void OutlineSystem::add(const Ref<Object>& unit) {
  if (!unit) return;
  for (const Ref<MeshRenderer>& part : unit->componentsBelow<MeshRenderer>(Search::Active))
    if (part->enabled()) part->collect(bodies_);
}

void OutlineSystem::collect(std::vector<DrawItem>& items) {
  constexpr vec2 kSides[] = {{-1, -1}, {-1, 1}, {1, -1}, {1, 1}};
  // The outline is drawn this much farther from the camera than the unit. It is enlarged by the same factor, so that
  // both seem to have the same size.
  constexpr float kBehind = 1.02f;
  bodies_.clear();
  for (const Ref<Object>& each : outlined) add(each);
  for (const Ref<Object>& each : OnToggleOutline::toggled())
    if (each && (outlineLayer & 1 << each->layer)) add(each);
  if (bodies_.empty() || !outlineMaterial_) return;
  const CameraPose& view = service<CameraPose>();
  const mat4 behind =
      glm::scale(glm::translate(mat4(1), view.position), vec3(kBehind)) * glm::translate(mat4(1), -view.position);
  for (const DrawItem& body : bodies_) {
    // Ignores transparent parts, such as the shadow.
    if (body.material && body.material->isSeeThrough()) continue;
    for (const vec2 side : kSides)
      items.push_back({.mesh = body.mesh,
          .matrix =
              glm::translate(mat4(1), (view.right * side.x + view.up * side.y) * outlineSize) * behind * body.matrix,
          .material = outlineMaterial_,
          .receivesShadow = false});
  }
}

const MemberTable<OutlineSystem> kOutlineSystem =
    Members<&OutlineSystem::outlineSize, &OutlineSystem::outlineColor, &OutlineSystem::outlineLayer>{};

}  // namespace Ostra
