#include "drawing/Drawing.h"

#include <algorithm>
#include <cstring>
#include <glm/gtc/matrix_access.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtx/norm.hpp>
#include <tuple>

#include "drawing/MeshBatcher.h"
#include "drawing/Renderer.h"
#include "objects/RectTransform.h"
#include "world/Global.h"
#include "world/Log.h"

namespace Ostra {

namespace {

constexpr size_t kMinIndicesToSort = 600;  // copies of a mesh with fewer indices aren't sorted by distance
constexpr int kInterfaceQueue = 3000;
constexpr float kInterfaceDepth = 100'000;  // depth of the interface camera's view, to the front and to the back

bool isMirrored(const mat4& matrix) { return glm::determinant(glm::mat3(matrix)) < 0; }

MeshInstance instanceOf(const DrawItem& item) {
  return {{glm::row(item.matrix, 0), glm::row(item.matrix, 1), glm::row(item.matrix, 2)}, item.tint};
}

DrawState drawStateOf(const DrawItem& item) {
  return {item.material.get(), item.texture.get(), item.clip, item.material && isMirrored(item.matrix),
      item.receivesShadow, item.light};
}

vec3 placeOf(const MeshInstance& instance, vec3 point) {
  const vec4 local(point, 1);
  return {glm::dot(instance.rows[0], local), glm::dot(instance.rows[1], local), glm::dot(instance.rows[2], local)};
}

// Returns the length of the longest side of a unit cube after the instance's transform.
float stretchOf(const MeshInstance& instance) {
  float longest = 0;
  for (int column = 0; column < 3; ++column) {
    const vec3 side(instance.rows[0][column], instance.rows[1][column], instance.rows[2][column]);
    longest = std::max(longest, glm::dot(side, side));
  }
  return std::sqrt(longest);
}

// The view of a camera as six planes that face inwards.
class Frustum {
public:
  explicit Frustum(const mat4& viewProjection) {
    for (int i = 0; i < 6; ++i) {
      const vec4 plane = glm::row(viewProjection, 3) + glm::row(viewProjection, i / 2) * (i % 2 ? -1.0f : 1.0f);
      planes_[i] = plane / glm::length(vec3(plane));
    }
  }
  bool touches(vec3 center, float radius) const {
    return std::all_of(
        std::begin(planes_), std::end(planes_), [&](vec4 plane) { return glm::dot(plane, vec4(center, 1)) > -radius; });
  }

private:
  vec4 planes_[6];
};

struct Box {
  vec3 least{std::numeric_limits<float>::max()}, most{std::numeric_limits<float>::lowest()};
  void add(vec3 point, float radius = 0) {
    least = glm::min(least, point - radius);
    most = glm::max(most, point + radius);
  }
};

Lighting sunlight() {
  static const Sun kAfternoon;
  const Ref<Sun> found = Sun::shining();
  const Sun& sun = found ? *found : kAfternoon;
  const quat turn = found ? found->transform().rotation() : rotationFromAngles({50, -40, 0});
  return {turn * vec3(0, 0, 1), sun.color, sun.sky, sun.ground, sun.horizon, sun.zenith, sun.lamps,
      World::current().clock.time(), sun.shadows};
}

// Heroes and items in windows are always lit from the front, as by day.
Lighting windowLight() {
  Lighting light = sunlight();
  light.direction = rotationFromAngles({38, 32, 0}) * vec3(0, 0, 1);
  light.sun = {0.78f, 0.7f, 0.58f, 1};
  light.sky = {0.6f, 0.62f, 0.68f, 1};
  light.ground = {0.46f, 0.42f, 0.4f, 1};
  light.lamps = light.shadows = 0;
  return light;
}

}  // namespace

void Drawing::draw() {
  const int samples = card_.isSoftware() ? 0 : service<DrawingQuality>().samples;
  if (samples > 1) rests_ = false;  // the saved picture of the world becomes outdated
  draw(samples);
}

std::shared_ptr<Texture> Drawing::picture() {
  draw(std::max(4, service<DrawingQuality>().samples));
  return card_.picture();
}

void Drawing::draw(int samples) {
  const ScreenSize& screen = service<ScreenSize>();
  card_.beginFrame(std::max(1, screen.width), std::max(1, screen.height), samples);

  for (const Ref<MeshBatcher>& batcher : MeshBatcher::all())
    if (batcher) batcher->updateCopies();
  drawables_.clear();
  for (const Ref<Object>& root : rootObjects())
    root->eachRunning<Drawable>([&](const Component& component, Drawable& drawable) {
      drawables_.emplace_back(&drawable, &component.object());
    });

  std::vector<Ref<Camera>> cameras = Camera::all();
  std::stable_sort(cameras.begin(), cameras.end(), [](const auto& a, const auto& b) { return a->depth < b->depth; });
  if (cameras.empty() || !cameras.front()->clearsColor) card_.clear(Color{0, 0, 0, 1});
  lighting_ = sunlight();
  casterLayers_ = 0;
  for (const Ref<Camera>& camera : cameras)
    if (!camera->orthographic) casterLayers_ |= camera->layers;
  const bool rests = samples <= 1 && prepareWorldPicture(cameras);
  const auto isOverlay = [](const Ref<Camera>& camera) { return camera->orthographic && !camera->clearsColor; };
  isLayered_ = rests && std::ranges::count_if(cameras, isOverlay) == 1 && isOverlay(cameras.back());
  if (rests && !isLayered_) card_.show(GraphicsCard::SavedPicture::World);
  for (const Ref<Camera>& camera : cameras)
    if (!rests || camera->orthographic) draw(*camera);
  card_.endFrame();
  items_.clear();  // releases the meshes, so that their owners can change them
}

// Returns whether the world can be shown as a saved picture. This needs DrawingQuality::worldRests and cameras that
// don't move. If the saved picture is missing or out of date, draws and saves a new one.
bool Drawing::prepareWorldPicture(const std::vector<Ref<Camera>>& cameras) {
  mat4 view(0);
  for (const Ref<Camera>& camera : cameras) view += camera->projectionMatrix() * camera->viewMatrix();
  const bool stands = std::exchange(restingView_, view) == view;
  if (!service<DrawingQuality>().worldRests || !stands) return rests_ = false;
  if (std::exchange(rests_, true) && card_.canShow(GraphicsCard::SavedPicture::World)) return true;
  for (const Ref<Camera>& camera : cameras)
    if (!camera->orthographic) draw(*camera);
  card_.savePicture(GraphicsCard::SavedPicture::World);
  itemSnapshots_.clear();
  savedItems_ = 0;
  return true;
}

void Drawing::draw(const Camera& camera) {
  const mat4 viewMatrix = camera.viewMatrix();
  mat4 projection = camera.projectionMatrix();
  if (camera.orthographic) {  // the near and far planes don't clip the interface
    projection[2][2] = 1 / kInterfaceDepth;
    projection[3][2] = 0;
  }
  const mat4 viewProjection = projection * viewMatrix;
  const int32_t casters = camera.orthographic ? 0 : std::exchange(casterLayers_, 0);
  collect(camera, viewMatrix, casters);
  if (!camera.orthographic) group();
  if (casters) drawShadows(viewProjection);

  card_.beginView(viewProjection, camera.orthographic ? windowLight() : lighting_);
  card_.clear(camera.clearsColor ? std::optional(camera.background) : std::nullopt);
  if (camera.orthographic)
    drawInterface();
  else
    drawWorld(camera, viewProjection);
}

// Collects the items to draw for a camera. Objects on the layers `casters` are also collected, because their shadows
// may be visible.
void Drawing::collect(const Camera& camera, const mat4& viewMatrix, int32_t casters) {
  const quat turn = camera.transform().rotation();
  service<CameraPose>() = {camera.transform().position(), turn * vec3(1, 0, 0), turn * vec3(0, 1, 0),
      turn * vec3(0, 0, 1), camera.orthographic};
  items_.clear();
  for (const auto& [drawable, object] : drawables_) {
    const int32_t layer = 1 << (object->layer & 31);
    const bool seen = camera.layers & layer;
    if (!seen && !(casters & layer)) continue;
    collected_.clear();
    try {
      drawable->collect(collected_);
    } catch (...) {
      Log::currentException("Drawing an object");
    }
    for (DrawItem& item : collected_) {
      const float distance =
          camera.orthographic ? CameraCanvasPlacer::distanceOf(*object) : (viewMatrix * item.matrix[3]).z;
      addItem({std::move(item), drawable->sortingLayer(), drawable->sortingOrder(), distance}, seen);
    }
  }
  for (const Ref<MeshBatcher>& batcher : MeshBatcher::all())
    if (batcher) collect(*batcher, camera.layers, viewMatrix, casters);
}

void Drawing::collect(const MeshBatcher& batcher, int32_t layers, const mat4& viewMatrix, int32_t casters) {
  for (const MeshBatcher::Copies& copies : batcher.copies()) {
    const int32_t layer = 1 << (copies.layer & 31);
    if (!((layers | casters) & layer)) continue;
    Item item{copies.sharedItem};
    item.distance = (viewMatrix * item.matrix[3]).z;
    if (copies.mergedMesh) {
      item.mesh = copies.mergedMesh;
      item.matrix = mat4(1);
    } else {
      item.copies = &copies.instances;
    }
    addItem(std::move(item), layers & layer);
  }
}

void Drawing::addItem(Item&& item, bool seen) {
  if (!item.mesh || item.mesh->indices.empty()) return;
  item.queue = item.material ? item.material->renderQueue : kInterfaceQueue;
  item.isOpaque = item.material && !item.material->isSeeThrough();
  item.seen = seen;
  // Transparent items are transformed to world space, but lightmaps need positions in mesh space.
  if (!item.isOpaque) item.light = {};
  if (seen || (item.isOpaque && item.castsShadow)) items_.push_back(std::move(item));
}

void Drawing::drawWorld(const Camera& camera, const mat4& viewProjection) {
  const Frustum frustum(viewProjection);
  const vec3 eye = camera.transform().position();
  const float pixel = camera.pixelSize(1);
  // The objects that reach farthest from the camera, e.g. the sky, come last. By then other objects hide most of their
  // pixels, and hidden pixels are cheap.
  std::vector<std::pair<float, InstanceGroup*>> order;
  for (auto& [key, group] : groups_) {
    if (!key.seen) continue;
    const Mesh::BoundingSphere& sphere = group.mesh->bounds();
    group.clearVisible();
    float reach = 0;
    for (const MeshInstance& instance : group.instances) {
      const vec3 center = placeOf(instance, sphere.center);
      const float radius = sphere.radius * stretchOf(instance);
      if (!frustum.touches(center, radius)) continue;
      const float distance = glm::distance(center, eye);
      group.addVisible(instance, pixel * std::max(distance - radius, 0.0f));
      reach = std::max(reach, distance + radius);
    }
    order.emplace_back(reach, &group);
  }
  std::ranges::stable_sort(order, {}, &std::pair<float, InstanceGroup*>::first);
  for (const auto& [reach, group] : order)
    for (auto& [mesh, instances] : group->seen) {
      // The nearest copy is drawn first, because it hides the others.
      if (instances.size() > 1 && mesh->indices.size() > kMinIndicesToSort)
        std::ranges::sort(instances, {}, [&](const MeshInstance& instance) {
          return glm::distance2(vec3(instance.rows[0].w, instance.rows[1].w, instance.rows[2].w), eye);
        });
      card_.draw(*mesh, group->state, instances);
    }

  std::erase_if(items_, [](const Item& item) { return item.isOpaque; });
  std::stable_sort(items_.begin(), items_.end(), [](const Item& a, const Item& b) {
    return std::tuple(a.sortingLayer, a.sortingOrder, a.queue, -a.distance) <
           std::tuple(b.sortingLayer, b.sortingOrder, b.queue, -b.distance);
  });
  for (const Item& item : items_) addTransparent(item, GraphicsCard::Depth::Test);
  drawTransparent();
}

// Opaque items, e.g. 3D models, are drawn with a depth test. If a transparent item was drawn in between, the depth
// buffer is cleared, so that earlier models can't hide later ones.
void Drawing::drawInterface() {
  const auto rank = [](const Item& item) {
    return std::tuple(
        item.sortingLayer, item.sortingOrder, -item.distance, item.isOpaque ? kInterfaceQueue : item.queue);
  };
  std::stable_sort(items_.begin(), items_.end(), [&](const Item& a, const Item& b) { return rank(a) < rank(b); });
  bool depthUsed = false, transparentSince = false;
  for (const Item& item : std::span(items_).subspan(isLayered_ ? drawUnchanged() : 0)) {
    if (!item.isOpaque) {
      addTransparent(item, GraphicsCard::Depth::Off);
      transparentSince = true;
      continue;
    }
    drawTransparent();
    if (std::exchange(transparentSince, false) && depthUsed) card_.clear(std::nullopt);
    depthUsed = true;
    const MeshInstance one = instanceOf(item);
    card_.draw(*item.mesh, drawStateOf(item), item.copies ? std::span(*item.copies) : std::span(&one, 1));
  }
  drawTransparent();
}

// Shows a saved picture of the world and of interface items that don't change. Returns how many interface items the
// picture contains.
size_t Drawing::drawUnchanged() {
  std::vector<ItemSnapshot> snapshots;
  for (const Item& item : items_) {
    if (item.isOpaque || item.material) break;
    const Texture* const texture = item.texture.get();
    snapshots.push_back({item.mesh->id(), texture ? texture->id() : 0, item.mesh->version(),
        texture ? texture->version() : 0, item.matrix, item.tint, item.clip});
  }
  const auto same = static_cast<size_t>(std::ranges::mismatch(snapshots, itemSnapshots_).in1 - snapshots.begin());
  itemSnapshots_ = std::move(snapshots);
  if (same < savedItems_) savedItems_ = 0;
  card_.show(savedItems_ > 0 ? GraphicsCard::SavedPicture::Interface : GraphicsCard::SavedPicture::World);
  // The number of items, from the start of the drawing order, that didn't change in the last two frames.
  const size_t steady = std::min(same, std::exchange(unchanged_, same));
  if (steady > savedItems_) {
    for (const Item& item : std::span(items_).subspan(savedItems_, steady - savedItems_))
      addTransparent(item, GraphicsCard::Depth::Off);
    drawTransparent();
    card_.savePicture(GraphicsCard::SavedPicture::Interface);
    savedItems_ = steady;
  }
  return savedItems_;
}

void Drawing::InstanceGroup::addVisible(const MeshInstance& instance, float pixel) {
  const Mesh& shown = mesh->shownAt(pixel / std::max(stretchOf(instance), 1e-6f));
  auto same = std::ranges::find(seen, &shown, [](const auto& each) { return each.first; });
  if (same == seen.end()) same = seen.insert(same, {&shown, {}});
  same->second.push_back(instance);
}

void Drawing::InstanceGroup::clearVisible() {
  for (auto& [mesh, instances] : seen) instances.clear();
}

// Groups the opaque items that differ only in transform and tint.
void Drawing::group() {
  for (auto& [key, group] : groups_) group.instances.clear();
  for (const Item& item : items_) {
    if (!item.isOpaque) continue;
    const DrawState state = drawStateOf(item);
    InstanceGroup& group = groups_[{state.material, state.texture, item.mesh.get(), state.mirrored, item.castsShadow,
        item.receivesShadow, item.seen, state.light}];
    if (!group.mesh) {
      group.mesh = item.mesh;
      group.state = state;
    }
    if (item.copies)
      group.instances.insert(group.instances.end(), item.copies->begin(), item.copies->end());
    else
      group.instances.push_back(instanceOf(item));
  }
  std::erase_if(groups_, [](const auto& entry) { return entry.second.instances.empty(); });
}

void Drawing::drawShadows(const mat4& viewProjection) {
  if (!service<DrawingQuality>().shadows) lighting_.shadows = 0;
  if (lighting_.shadows <= 0) return;
  const std::optional<mat4> sunMatrix = findCasters(viewProjection, lookRotation(lighting_.direction));
  if (!sunMatrix) {
    lighting_.shadows = 0;
    return;
  }
  lighting_.shadowMatrix = glm::translate(mat4(1), vec3(0.5f)) * glm::scale(mat4(1), vec3(0.5f)) * *sunMatrix;
  if (const uint64_t now = shadowMark(*sunMatrix); std::exchange(shadowMark_, now) == now) return;
  card_.beginShadows(*sunMatrix);
  for (const auto& [key, group] : groups_)
    for (const auto& [mesh, instances] : group.seen) card_.draw(*mesh, group.state, instances);
  card_.endShadows();
}

// Finds the objects with shadows that may be visible. Returns the view and projection matrix for drawing the shadow
// map; none if no shadow can be visible.
std::optional<mat4> Drawing::findCasters(const mat4& viewProjection, const quat& sun) {
  struct ShadowCaster {
    InstanceGroup* group;
    const MeshInstance* instance;
    vec3 center;  // centre of the object, in a space with a z axis along the sunlight
    float radius;
  };
  const mat4 toSun = glm::mat4_cast(glm::conjugate(sun));
  std::vector<ShadowCaster> all;
  Box casters;
  float farthest = -1;  // depth of the most distant object with a shadow, in the camera's view
  float lowest = std::numeric_limits<float>::max();
  for (auto& [key, group] : groups_) {
    group.clearVisible();
    if (!key.castsShadow) continue;
    const Mesh::BoundingSphere& sphere = group.mesh->bounds();
    for (const MeshInstance& instance : group.instances) {
      const vec3 place = placeOf(instance, sphere.center);
      all.push_back({&group, &instance, toSun * vec4(place, 1), sphere.radius * stretchOf(instance)});
      casters.add(all.back().center, all.back().radius);
      lowest = std::min(lowest, place.y);
      const vec4 seen = viewProjection * vec4(place + all.back().radius * service<CameraPose>().forward, 1);
      if (seen.w > 0) farthest = std::max(farthest, seen.z / seen.w);
    }
  }

  // The shadow map is limited to the camera's view, up to the farthest caster and down to the ground. The ground is
  // assumed to be `kBelow` units below the centre of the lowest caster.
  constexpr float kBelow = 1;
  Box view;
  const mat4 back = glm::inverse(viewProjection);
  for (const vec2 side : {vec2(-1, -1), vec2(-1, 1), vec2(1, -1), vec2(1, 1)}) {
    const auto corner = [&](float depth) {
      const vec4 at = back * vec4(side, depth, 1);
      return vec3(at) / at.w;
    };
    const vec3 begin = corner(-1), end = corner(std::min(farthest, 1.0f));
    const float toGround = (begin.y - lowest + kBelow) / (begin.y - end.y);
    view.add(vec3(toSun * vec4(begin, 1)));
    view.add(vec3(toSun * vec4(toGround > 0 && toGround < 1 ? glm::mix(begin, end, toGround) : end, 1)));
  }
  vec2 least = glm::max(vec2(casters.least), vec2(view.least)), most = glm::min(vec2(casters.most), vec2(view.most));
  if (least.x >= most.x || least.y >= most.y) return std::nullopt;
  // The area is rounded to a coarse grid, so that the shadow map rarely changes while the camera moves.
  const vec2 step = glm::exp2(glm::ceil(glm::log2(most - least))) / 8.0f;
  least = glm::floor(least / step) * step;
  most = glm::ceil(most / step) * step;

  const float pixel = std::max(most.x - least.x, most.y - least.y) / GraphicsCard::kShadowSize;
  for (const ShadowCaster& caster : all)
    if (glm::distance(vec2(caster.center), glm::clamp(vec2(caster.center), least, most)) < caster.radius)
      // A mesh that is simpler than the visible one would cast shadows on itself.
      caster.group->addVisible(*caster.instance, pixel / 4);
  return glm::orthoLH_NO(least.x, most.x, least.y, most.y, casters.least.z - 1, casters.most.z + 1) * toSun;
}

// Returns a hash that changes when the shadows may look different.
uint64_t Drawing::shadowMark(const mat4& sunMatrix) const {
  uint64_t mark = 1;
  const auto add = [&](const void* data, size_t size) {
    for (size_t i = 0; i + sizeof(uint64_t) <= size; i += sizeof(uint64_t)) {
      uint64_t part;
      std::memcpy(&part, static_cast<const char*>(data) + i, sizeof part);
      mark = (mark ^ part) * 0x9E3779B97F4A7C15;
      mark ^= mark >> 32;
    }
  };
  add(&sunMatrix, sizeof sunMatrix);
  for (const auto& [key, group] : groups_)
    for (const auto& [mesh, instances] : group.seen) {
      if (instances.empty()) continue;
      const uint64_t of[] = {mesh->id(), mesh->version(), instances.size()};
      add(of, sizeof of);
      add(instances.data(), instances.size() * sizeof(MeshInstance));
    }
  return mark;
}

void Drawing::addTransparent(const Item& item, GraphicsCard::Depth depth) {
  const CameraPose& view = service<CameraPose>();
  const glm::mat3 turn(item.matrix);
  moved_.clear();
  vec2 least(std::numeric_limits<float>::max()), most = -least;
  for (Vertex vertex : item.mesh->vertices) {
    vertex.position = item.matrix * vec4(vertex.position, 1);
    vertex.normal = turn * vertex.normal;
    vertex.color = {vertex.color.r * item.tint.r, vertex.color.g * item.tint.g, vertex.color.b * item.tint.b,
        vertex.color.a * item.tint.a};
    moved_.push_back(vertex);
    const vec2 seen(glm::dot(vertex.position, view.right), glm::dot(vertex.position, view.up));
    least = glm::min(least, seen);
    most = glm::max(most, seen);
  }
  Batch& batch = batchFor(drawStateOf(item), depth, {least.x, least.y, most.x - least.x, most.y - least.y});
  const auto first = static_cast<uint32_t>(batch.vertices.size());
  batch.vertices.insert(batch.vertices.end(), moved_.begin(), moved_.end());
  for (const uint32_t index : item.mesh->indices) batch.indices.push_back(first + index);
}

// Returns the batch to which an item is added. If no batch fits, begins a new one.
Drawing::Batch& Drawing::batchFor(const DrawState& state, GraphicsCard::Depth depth, const Rect& place) {
  const auto overlaps = [&](const Rect& other) {
    return place.x < other.x + other.width && other.x < place.x + place.width && place.y < other.y + other.height &&
           other.y < place.y + place.height;
  };
  for (size_t i = batchCount_; i-- > 0;) {
    Batch& batch = batches_[i];
    if (batch.state == state && batch.depth == depth) {
      batch.places.push_back(place);
      return batch;
    }
    // An item can join an earlier batch only if no later batch covers the same place. In a perspective view, `places`
    // isn't exact, so only the last batch is tried.
    if (depth != GraphicsCard::Depth::Off || std::any_of(batch.places.begin(), batch.places.end(), overlaps)) break;
  }
  if (batchCount_ == batches_.size()) batches_.emplace_back();
  Batch& batch = batches_[batchCount_++];
  batch.state = state;
  batch.depth = depth;
  batch.vertices.clear();
  batch.indices.clear();
  batch.places.assign(1, place);
  return batch;
}

void Drawing::drawTransparent() {
  for (size_t i = 0; i < batchCount_; ++i)
    card_.draw(batches_[i].vertices, batches_[i].indices, batches_[i].state, batches_[i].depth);
  batchCount_ = 0;
}

}  // namespace Ostra
