#include "physics/CollisionMesh.h"

#include <map>

#include "physics/CollisionSpace.h"
#include "values/Error.h"
#include "world/Global.h"

namespace Ostra {

std::shared_ptr<CollisionMesh> CollisionMesh::of(const Mesh& mesh) {
  struct CachedCollisionMesh {
    std::weak_ptr<CollisionMesh> surface;
    uint32_t version = 0;
  };
  static const Global<std::map<uint64_t, CachedCollisionMesh>> kKnown;

  if (mesh.indices.size() < 3) return nullptr;
  std::erase_if(*kKnown, [](const auto& entry) { return entry.second.surface.expired(); });
  CachedCollisionMesh& known = (*kKnown)[mesh.id()];
  std::shared_ptr<CollisionMesh> surface = known.surface.lock();
  if (surface && known.version == mesh.version()) return surface;
  surface = std::make_shared<CollisionMesh>(mesh);
  known = {surface, mesh.version()};
  return surface;
}

CollisionMesh::CollisionMesh(const Mesh& mesh) : indices_(mesh.indices) {
  for (const uint32_t index : indices_)
    if (index >= mesh.vertices.size())
      throw Error("The mesh '{}' has the index {}, but only {} vertices", mesh.name, index, mesh.vertices.size());
  for (const Vertex& vertex : mesh.vertices) points_.push_back(vertex.position);

  btIndexedMesh part;
  part.m_numTriangles = static_cast<int>(indices_.size() / 3);
  part.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(indices_.data());
  part.m_triangleIndexStride = 3 * sizeof(uint32_t);
  part.m_numVertices = static_cast<int>(points_.size());
  part.m_vertexBase = reinterpret_cast<const unsigned char*>(points_.data());
  part.m_vertexStride = sizeof(vec3);
  triangles_.addIndexedMesh(part, PHY_INTEGER);
  shape_ = std::make_unique<btBvhTriangleMeshShape>(&triangles_, true);
}

double CollisionMesh::cast(const LocalRay& ray, glm::dvec3 scale) const {
  if (scale.x == 0 || scale.y == 0 || scale.z == 0) return kMissed;
  // The ray without the scale. Its direction isn't normalised, so distances along the ray stay the same.
  const LocalRay unscaled{ray.origin / scale, ray.direction / scale};
  const auto inside = insideBox(unscaled, fromBullet(shape_->getLocalAabbMin()), fromBullet(shape_->getLocalAabbMax()));
  if (!inside) return kMissed;

  struct NearestTriangle final : btTriangleCallback {
    explicit NearestTriangle(const LocalRay& ray) : ray(ray) {}
    void processTriangle(btVector3* corners, int, int) override {
      distance = std::min(
          distance, castAtTriangle(ray, fromBullet(corners[0]), fromBullet(corners[1]), fromBullet(corners[2])));
    }
    const LocalRay& ray;
    double distance = kMissed;
  } nearest(unscaled);

  // Bullet finds the triangles along the part of the ray inside the mesh's box. The part is slightly extended to
  // compensate for Bullet's rounding.
  const double more = 0.01 + 1e-5 * inside->second;
  const auto at = [&](double distance) { return toBullet(unscaled.origin + unscaled.direction * distance); };
  shape_->performRaycast(&nearest, at(std::max(0.0, inside->first) - more), at(inside->second + more));
  return nearest.distance;
}

}  // namespace Ostra
