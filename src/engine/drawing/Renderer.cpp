#include "drawing/Renderer.h"

#include "drawing/Shader.h"
#include "objects/Scenes.h"
#include "world/Global.h"

namespace Ostra {

namespace {

std::shared_ptr<const Material> defaultMaterial() {
  static const std::shared_ptr<const Material> material = Shader::named("Default")->makeMaterial();
  return material;
}

}  // namespace

std::shared_ptr<Material> Renderer::material(size_t index) {
  if (materialsOwner_ != id()) {
    for (std::shared_ptr<Material>& each : sharedMaterials)
      if (each) each = std::make_shared<Material>(*each);
    if (sharedMaterials.empty()) sharedMaterials.push_back(std::make_shared<Material>(*defaultMaterial()));
    materialsOwner_ = id();
  }
  return index < sharedMaterials.size() ? sharedMaterials[index] : nullptr;
}

void Renderer::setMaterial(std::shared_ptr<Material> material) {
  sharedMaterials.assign(1, std::move(material));
  materialsOwner_ = 0;
}

std::shared_ptr<const Material> Renderer::shownMaterial(size_t index) const {
  if (sharedMaterials.empty()) return defaultMaterial();
  const auto& material = sharedMaterials[std::min(index, sharedMaterials.size() - 1)];
  return material ? material : defaultMaterial();
}

const std::shared_ptr<Mesh>& Renderer::FrameMesh::begin() {
  if (!mesh_) mesh_ = std::make_shared<Mesh>();
  mesh_->clear();
  return mesh_;
}

void MeshRenderer::collect(std::vector<DrawItem>& items) {
  if (!mesh) return;
  items.push_back({.mesh = mesh,
      .matrix = transform().matrix(),
      .material = shownMaterial(),
      .tint = color,
      .castsShadow = castsShadow,
      .receivesShadow = receivesShadow,
      .light = bakedLight()});
}

BakedLight MeshRenderer::bakedLight() const {
  if (lightmapIndex < 0) return {};
  const auto& lightmaps = service<Scenes>().lightmaps;
  const auto index = static_cast<size_t>(lightmapIndex);
  if (index >= lightmaps.size()) return {};  // the object belongs to a scene that has ended
  const vec4& place = lightmapScaleOffset;
  return {lightmaps[index].get(), {place.x, place.y, place.z, place.w}};
}

void SkinnedMeshRenderer::collect(std::vector<DrawItem>& items) {
  if (!mesh) return;
  if (mesh->influences.size() != mesh->vertices.size() || mesh->bindings.empty()) return MeshRenderer::collect(items);

  std::vector<mat4> moves(mesh->bindings.size(), transform().matrix());
  for (size_t i = 0; i < moves.size() && i < bones.size(); ++i)
    if (const Object* bone = bones[i].get()) moves[i] = bone->transform.matrix() * mesh->bindings[i];

  const std::shared_ptr<Mesh> shown = frameMesh_.begin();
  Mesh& skin = *shown;
  skin.indices = mesh->indices;
  skin.vertices = mesh->vertices;
  for (size_t i = 0; i < skin.vertices.size(); ++i) {
    const BoneInfluence& influence = mesh->influences[i];
    mat4 move(0);
    for (int k = 0; k < 4; ++k)
      if (influence.weights[k] > 0)
        move += moves[std::min<size_t>(influence.bones[k], moves.size() - 1)] * influence.weights[k];
    Vertex& vertex = skin.vertices[i];
    vertex.position = move * vec4(vertex.position, 1);
    vertex.normal = glm::mat3(move) * vertex.normal;
  }
  items.push_back({.mesh = shown,
      .material = shownMaterial(),
      .tint = color,
      .castsShadow = castsShadow,
      .receivesShadow = receivesShadow});
}

void SpriteRenderer::collect(std::vector<DrawItem>& items) {
  if (!sprite || !sprite->texture) return;
  if (!quad_ || shown_ != sprite) {
    shown_ = sprite;
    quad_ = std::make_shared<Mesh>();
    const Rect& rect = sprite->rect;
    const vec2 size(rect.width, rect.height), whole(sprite->texture->width(), sprite->texture->height());
    for (const vec2 corner : {vec2(0, 0), vec2(0, 1), vec2(1, 1), vec2(1, 0)})
      quad_->vertices.push_back({vec3((corner - sprite->pivot) * size / sprite->pixelsPerUnit, 0), {0, 0, -1},
          (vec2(rect.x, rect.y) + corner * size) / whole, {}});
    quad_->indices = {0, 1, 2, 0, 2, 3};
  }
  items.push_back({.mesh = quad_,
      .matrix = transform().matrix(),
      .material = sharedMaterials.empty() ? nullptr : shownMaterial(),
      .texture = sprite->texture,
      .tint = color});
}

void LineRenderer::setPoint(size_t index, vec3 point) {
  if (index >= points.size()) points.resize(index + 1);
  points[index] = point;
}

void LineRenderer::collect(std::vector<DrawItem>& items) {
  std::vector<Point> band;
  for (size_t i = 0; i < points.size(); ++i)
    band.push_back({inWorld ? points[i] : transform().toWorld(points[i]),
        static_cast<float>(i) / static_cast<float>(points.size() - 1)});
  addBand(band, items);
}

void TrailRenderer::onLate() {
  const double now = World::current().clock.time();
  while (!places_.empty() && now - places_.back().when > time) places_.pop_back();
  const vec3 at = transform().position();
  if (places_.empty() || glm::distance(at, places_.front().at) >= minDistance) places_.push_front({at, now});
}

void TrailRenderer::collect(std::vector<DrawItem>& items) {
  if (places_.empty() || time <= 0) return;
  const double now = World::current().clock.time();
  std::vector<Point> band = {{transform().position(), 0}};
  for (const TrailPoint& place : places_)
    if (place.at != band.back().place) band.push_back({place.at, static_cast<float>((now - place.when) / time)});
  addBand(band, items);
}

void BandRenderer::addBand(std::span<const Point> points, std::vector<DrawItem>& items) {
  if (points.size() < 2) return;
  const CameraPose& view = service<CameraPose>();
  const std::shared_ptr<Mesh> mesh = frameMesh_.begin();
  for (size_t i = 0; i < points.size(); ++i) {
    const auto [at, way] = points[i];
    const vec3 along = points[std::min(i + 1, points.size() - 1)].place - points[i > 0 ? i - 1 : 0].place;
    const vec3 sight = view.orthographic ? view.forward : at - view.position;
    vec3 side = glm::cross(sight, along);
    side *= glm::mix(width, endWidth, way) / 2 / std::max(glm::length(side), 1e-6f);
    const Color tint{glm::mix(color.r, endColor.r, way), glm::mix(color.g, endColor.g, way),
        glm::mix(color.b, endColor.b, way), glm::mix(color.a, endColor.a, way)};
    mesh->vertices.push_back({at - side, -view.forward, {way, 0}, tint});
    mesh->vertices.push_back({at + side, -view.forward, {way, 1}, tint});
  }
  for (uint32_t i = 0; i + 3 < mesh->vertices.size(); i += 2)
    mesh->indices.insert(mesh->indices.end(), {i, i + 1, i + 3, i, i + 3, i + 2});
  for (size_t i = 0; i < std::max<size_t>(1, sharedMaterials.size()); ++i)
    items.push_back({.mesh = mesh, .material = sharedMaterials.empty() ? nullptr : shownMaterial(i)});
}

// Draws each material with and without shadows, patterns and baked light, because these variants of its shader are
// compiled separately.
void ShaderWarmUp::collect(std::vector<DrawItem>& items) {
  constexpr float kUnseen = 1e-4f, kPatterned = 1500;
  const size_t material = drawn_ / 4;
  if (material >= sharedMaterials.size()) return;
  const vec2 uv(drawn_ % 4 < 2 ? 0 : kPatterned, 0);
  const std::shared_ptr<Mesh> mesh = frameMesh_.begin();
  for (const vec3 corner : {vec3(0), vec3(0, kUnseen, 0), vec3(kUnseen, 0, 0)})
    mesh->vertices.push_back({.position = corner, .uv = uv});
  mesh->indices = {0, 1, 2};
  items.push_back({.mesh = mesh,
      .matrix = transform().matrix(),
      .material = shownMaterial(material),
      .receivesShadow = drawn_++ % 2 == 0});
  static const Texture kLight(1, 1);
  items.push_back(items.back());
  items.back().light.picture = &kLight;
}

Ref<Sun> Sun::shining() {
  for (const Ref<Sun>& sun : running())
    if (sun) return sun;
  return {};
}

struct RendererMembers {
  static const MemberTable<Renderer> kRenderer;
};

const MemberTable<Renderer> RendererMembers::kRenderer = {Members<&Renderer::sharedMaterials>{},
    {"sortingLayer", &Renderer::sortingLayer_}, {"sortingOrder", &Renderer::sortingOrder_}};

const MemberTable<MeshRenderer, Renderer> kMeshRenderer =
    Members<&MeshRenderer::mesh, &MeshRenderer::color, &MeshRenderer::castsShadow, &MeshRenderer::receivesShadow>{};

const MemberTable<SkinnedMeshRenderer, MeshRenderer> kSkinnedMeshRenderer = Members<&SkinnedMeshRenderer::bones>{};

const MemberTable<SpriteRenderer, Renderer> kSpriteRenderer =
    Members<&SpriteRenderer::sprite, &SpriteRenderer::color>{};

const MemberTable<BandRenderer, Renderer> kBandRenderer =
    Members<&BandRenderer::width, &BandRenderer::endWidth, &BandRenderer::color, &BandRenderer::endColor>{};

const MemberTable<LineRenderer, BandRenderer> kLineRenderer = Members<&LineRenderer::points, &LineRenderer::inWorld>{};

const MemberTable<TrailRenderer, BandRenderer> kTrailRenderer =
    Members<&TrailRenderer::time, &TrailRenderer::minDistance>{};

const MemberTable<ShaderWarmUp, Renderer> kShaderWarmUp = {};

const MemberTable<Sun> kSun =
    Members<&Sun::color, &Sun::sky, &Sun::ground, &Sun::shadows, &Sun::lamps, &Sun::horizon, &Sun::zenith>{};

}  // namespace Ostra
