#include "canvas/Graphic.h"

#include "canvas/Canvas.h"
#include "canvas/CanvasUpdater.h"
#include "world/Global.h"

namespace Ostra {

const std::shared_ptr<const InheritedCanvasState>& InheritedCanvasState::nowhere() {
  static const auto kNowhere = std::make_shared<const InheritedCanvasState>();
  return kNowhere;
}

void Graphic::onCreated() { RectTransform::of(object()); }

const Mesh& Graphic::mesh() {
  const bool changed = updateLook();
  if (!changed && !dirty_ && mesh_) return *mesh_;
  dirty_ = false;

  static Global<CanvasVertices> shared;  // reuses its memory for each mesh
  CanvasVertices& vertices = *shared;
  vertices.clear();
  fill(vertices);
  object().eachComponent<MeshEffect>([&](const Component&, MeshEffect& effect) { effect.modifyMesh(vertices); });

  // A copy of this graphic may still use the old mesh.
  if (!mesh_ || mesh_.use_count() > 1) mesh_ = std::make_shared<Mesh>();
  mesh_->vertices.resize(vertices.size());
  mesh_->indices.resize(vertices.size());
  for (size_t i = 0; i < vertices.size(); ++i) {
    mesh_->vertices[i] = {vertices[i].position, {0, 0, -1}, vertices[i].uv, vertices[i].color};
    mesh_->indices[i] = static_cast<uint32_t>(i);
  }
  mesh_->changed();
  return *mesh_;
}

const Material& Graphic::drawnMaterial() const {
  if (material) return *material;
  static Global<Material> shared;
  shared->renderQueue = 3000;
  return *shared;
}

void Graphic::collect(std::vector<DrawItem>& items) {
  const InheritedCanvasState& place = *place_;
  if (!running() || !service<CanvasUpdater>().holds(*this) || color.a * place.alpha <= 0) return;
  if (place.clip && (place.clip->width <= 0 || place.clip->height <= 0)) return;
  if (mesh().vertices.empty()) return;
  items.push_back({mesh_, drawnAt(), material, drawnTexture(), Color{1, 1, 1, place.alpha}, place.clip});
}

void addQuad(CanvasVertices& vertices, const Rect& place, const Rect& uv, Color32 color) {
  const auto corner = [&](float right, float up) {
    return CanvasVertex{{place.x + place.width * right, place.y + place.height * up, 0}, color,
        {uv.x + uv.width * right, uv.y + uv.height * up}};
  };
  const CanvasVertex bottomLeft = corner(0, 0), topLeft = corner(0, 1), topRight = corner(1, 1),
                     bottomRight = corner(1, 0);
  vertices.insert(vertices.end(), {bottomLeft, topLeft, topRight, topRight, bottomRight, bottomLeft});
}

const MemberTable<Graphic> kGraphic = Members<&Graphic::color, &Graphic::raycastTarget, &Graphic::material>{};

}  // namespace Ostra
