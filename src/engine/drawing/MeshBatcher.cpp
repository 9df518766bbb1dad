#include "drawing/MeshBatcher.h"

#include <algorithm>
#include <cstring>
#include <glm/gtc/matrix_access.hpp>

namespace Ostra {

namespace {

bool isMirrored(const mat4& matrix) { return glm::determinant(glm::mat3(matrix)) < 0; }

bool areSame(const std::vector<MeshInstance>& a, const std::vector<MeshInstance>& b) {
  return a.size() == b.size() && std::memcmp(a.data(), b.data(), a.size() * sizeof(MeshInstance)) == 0;
}

}  // namespace

// Ignores disabled renderers, which must stay invisible. Also ignores skinned meshes: they change every frame, so
// batching them gains nothing.
void MeshBatcher::add(Ref<MeshRenderer> renderer) {
  if (!renderer->enabled() || dynamic_cast<SkinnedMeshRenderer*>(renderer.get())) return;
  renderer->setEnabled(false);
  renderers_.push_back(renderer);
}

void MeshBatcher::remove(Ref<MeshRenderer> renderer) {
  if (std::erase(renderers_, renderer) > 0 && renderer) renderer->setEnabled(true);
}

void MeshBatcher::clear() {
  for (const Ref<MeshRenderer>& renderer : std::exchange(renderers_, {}))
    if (renderer) renderer->setEnabled(true);
}

void MeshBatcher::updateCopies() {
  for (Copies& copies : copies_) copies.instances.clear();
  std::erase_if(renderers_, [](const Ref<MeshRenderer>& renderer) { return !renderer; });
  for (const Ref<MeshRenderer>& renderer : renderers_) {
    const Object& object = renderer->object();
    if (renderer->enabled() || !object.activeInTree()) continue;
    collected_.clear();
    renderer->collect(collected_);
    for (const DrawItem& item : collected_)
      copiesLike(item, object.layer)
          .instances.push_back(
              {{glm::row(item.matrix, 0), glm::row(item.matrix, 1), glm::row(item.matrix, 2)}, item.tint});
  }
  std::erase_if(copies_, [](const Copies& copies) { return copies.instances.empty(); });
  for (Copies& copies : copies_)
    if (copies.sharedItem.material->isSeeThrough() && !areSame(copies.instances, copies.mergedInstances)) merge(copies);
}

MeshBatcher::Copies& MeshBatcher::copiesLike(const DrawItem& item, int32_t layer) {
  for (Copies& copies : copies_) {
    const DrawItem& sharedItem = copies.sharedItem;
    if (sharedItem.mesh == item.mesh && sharedItem.material == item.material && copies.layer == layer &&
        sharedItem.castsShadow == item.castsShadow && sharedItem.receivesShadow == item.receivesShadow &&
        sharedItem.light == item.light && isMirrored(sharedItem.matrix) == isMirrored(item.matrix))
      return copies;
  }
  Copies& made = copies_.emplace_back(Copies{item, layer});
  made.sharedItem.tint = {};
  return made;
}

void MeshBatcher::merge(Copies& copies) {
  if (!copies.mergedMesh) copies.mergedMesh = std::make_shared<Mesh>();
  Mesh& mergedMesh = *copies.mergedMesh;
  mergedMesh.clear();
  for (const MeshInstance& place : copies.instances) {
    const auto first = static_cast<uint32_t>(mergedMesh.vertices.size());
    const auto moved = [&](vec4 point) {
      return vec3(glm::dot(place.rows[0], point), glm::dot(place.rows[1], point), glm::dot(place.rows[2], point));
    };
    for (Vertex vertex : copies.sharedItem.mesh->vertices) {
      vertex.position = moved(vec4(vertex.position, 1));
      vertex.normal = moved(vec4(vertex.normal, 0));
      vertex.color = {vertex.color.r * place.tint.r, vertex.color.g * place.tint.g, vertex.color.b * place.tint.b,
          vertex.color.a * place.tint.a};
      mergedMesh.vertices.push_back(vertex);
    }
    for (const uint32_t index : copies.sharedItem.mesh->indices) mergedMesh.indices.push_back(first + index);
  }
  // Mirroring swaps front and back faces; reversing the indices swaps them back.
  if (isMirrored(copies.sharedItem.matrix)) std::ranges::reverse(mergedMesh.indices);
  copies.mergedInstances = copies.instances;
}

const MemberTable<MeshBatcher> kMeshBatcher = {};

}  // namespace Ostra
