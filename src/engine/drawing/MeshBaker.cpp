#include "drawing/MeshBaker.h"

#include <algorithm>
#include <cstring>
#include <glm/gtc/matrix_access.hpp>

namespace Ostra {

namespace {

bool isMirrored(const mat4& matrix) { return glm::determinant(glm::mat3(matrix)) < 0; }

bool areSame(const std::vector<Instance>& a, const std::vector<Instance>& b) {
  return a.size() == b.size() && std::memcmp(a.data(), b.data(), a.size() * sizeof(Instance)) == 0;
}

}  // namespace

// Disabled renderers stay disabled. Skinned meshes change every frame, so baking them gains nothing.
void MeshBaker::add(Ref<MeshRenderer> thing) {
  if (!thing->enabled() || dynamic_cast<SkinnedMeshRenderer*>(thing.get())) return;
  thing->setEnabled(false);
  things_.push_back(thing);
}

void MeshBaker::remove(Ref<MeshRenderer> thing) {
  if (std::erase(things_, thing) > 0 && thing) thing->setEnabled(true);
}

void MeshBaker::clear() {
  for (const Ref<MeshRenderer>& thing : std::exchange(things_, {}))
    if (thing) thing->setEnabled(true);
}

void MeshBaker::updateCopies() {
  for (Copies& copies : copies_) copies.places.clear();
  std::erase_if(things_, [](const Ref<MeshRenderer>& thing) { return !thing; });
  for (const Ref<MeshRenderer>& thing : things_) {
    const Object& object = thing->object();
    if (thing->enabled() || !object.activeInTree()) continue;
    collected_.clear();
    thing->collect(collected_);
    for (const DrawItem& item : collected_)
      copiesLike(item, object.layer)
          .places.push_back(
              {{glm::row(item.matrix, 0), glm::row(item.matrix, 1), glm::row(item.matrix, 2)}, item.tint});
  }
  std::erase_if(copies_, [](const Copies& copies) { return copies.places.empty(); });
  for (Copies& copies : copies_)
    if (copies.look.material->isSeeThrough() && !areSame(copies.places, copies.placesInWhole)) merge(copies);
}

MeshBaker::Copies& MeshBaker::copiesLike(const DrawItem& item, int32_t layer) {
  for (Copies& copies : copies_) {
    const DrawItem& look = copies.look;
    if (look.mesh == item.mesh && look.material == item.material && copies.layer == layer &&
        look.castsShadow == item.castsShadow && look.receivesShadow == item.receivesShadow &&
        look.light == item.light && isMirrored(look.matrix) == isMirrored(item.matrix))
      return copies;
  }
  Copies& made = copies_.emplace_back(Copies{item, layer});
  made.look.tint = {};
  return made;
}

void MeshBaker::merge(Copies& copies) {
  if (!copies.whole) copies.whole = std::make_shared<Mesh>();
  Mesh& whole = *copies.whole;
  whole.clear();
  for (const Instance& place : copies.places) {
    const auto first = static_cast<uint32_t>(whole.vertices.size());
    const auto moved = [&](vec4 point) {
      return vec3(glm::dot(place.rows[0], point), glm::dot(place.rows[1], point), glm::dot(place.rows[2], point));
    };
    for (Vertex vertex : copies.look.mesh->vertices) {
      vertex.position = moved(vec4(vertex.position, 1));
      vertex.normal = moved(vec4(vertex.normal, 0));
      vertex.color = {vertex.color.r * place.tint.r, vertex.color.g * place.tint.g, vertex.color.b * place.tint.b,
          vertex.color.a * place.tint.a};
      whole.vertices.push_back(vertex);
    }
    for (const uint32_t index : copies.look.mesh->indices) whole.indices.push_back(first + index);
  }
  if (isMirrored(copies.look.matrix)) std::ranges::reverse(whole.indices);  // also reverses the front faces
  copies.placesInWhole = copies.places;
}

const Described<MeshBaker> kMeshBaker = {};

}  // namespace Ostra
