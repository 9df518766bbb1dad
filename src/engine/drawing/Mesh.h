#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "resources/Asset.h"
#include "values/Geometry.h"

namespace Ostra {

struct Vertex {
  vec3 position{0};
  vec3 normal{0, 1, 0};
  vec2 uv{0};
  Color color;
};

// The influence of up to four bones on a vertex. The weights sum to 1.
struct BoneInfluence {
  uint16_t bones[4] = {};
  float weights[4] = {};
};

// A triangle mesh with three indices per triangle; front faces are clockwise. Call changed() after changing a mesh that
// was drawn.
class Mesh : public Asset {
public:
  Mesh();

  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  // For skinned meshes: one influence per vertex, and one matrix per bone from mesh space to bone space.
  std::vector<BoneInfluence> influences;
  std::vector<mat4> bindings;

  // Returns the mesh to draw at a distance: this one or, from afar, a simpler one. `pixel` is the size of a screen
  // pixel at that distance, in units of the mesh. Empty: this mesh is drawn at any distance.
  std::function<const Mesh&(float pixel)> farther;
  const Mesh& shownAt(float pixel) const { return farther ? farther(pixel) : *this; }

  void clear();
  void changed() { ++version_; }
  uint64_t id() const { return id_; }            // never reused
  uint32_t version() const { return version_; }  // increases with each change

  struct BoundingSphere {
    vec3 center{0};
    float radius = 0;
  };
  const BoundingSphere& bounds() const;  // a sphere around all vertices

private:
  uint64_t id_;
  uint32_t version_ = 1;
  mutable BoundingSphere bounds_;
  mutable uint32_t boundsVersion_ = 0;
};

}  // namespace Ostra
