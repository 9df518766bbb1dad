#pragma once

#include <btBulletCollisionCommon.h>

#include <memory>

#include "drawing/Mesh.h"
#include "physics/Casting.h"

namespace Ostra {

// The triangles of a mesh in a search tree. All colliders with the same mesh share it.
class CollisionMesh {
public:
  // Returns null for a mesh without triangles. Throws if an index exceeds the vertices.
  static std::shared_ptr<CollisionMesh> of(const Mesh& mesh);
  explicit CollisionMesh(const Mesh& mesh);

  btBvhTriangleMeshShape& shape() { return *shape_; }
  double cast(const LocalRay& ray, glm::dvec3 scale) const;

private:
  std::vector<vec3> points_;
  std::vector<uint32_t> indices_;
  btTriangleIndexVertexArray triangles_;
  std::unique_ptr<btBvhTriangleMeshShape> shape_;
};

}  // namespace Ostra
