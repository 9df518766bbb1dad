#include "drawing/Mesh.h"

#include <atomic>

namespace Ostra {

Mesh::Mesh() {
  static std::atomic<uint64_t> last = 0;
  id_ = ++last;
}

const Mesh::BoundingSphere& Mesh::bounds() const {
  if (boundsVersion_ == version_ || vertices.empty()) return bounds_;
  boundsVersion_ = version_;
  vec3 least = vertices[0].position, most = least;
  for (const Vertex& vertex : vertices) {
    least = glm::min(least, vertex.position);
    most = glm::max(most, vertex.position);
  }
  bounds_ = {(least + most) / 2.0f, glm::length(most - least) / 2};
  return bounds_;
}

void Mesh::clear() {
  vertices.clear();
  indices.clear();
  influences.clear();
  bindings.clear();
  changed();
}

}  // namespace Ostra
