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

// How much of a vertex four bones hold. The weights sum to 1.
struct Influence {
  uint16_t bones[4] = {};
  float weights[4] = {};
};

// Triangles, three indices each, front side clockwise. Call changed() after editing one that was drawn.
class Mesh : public Asset {
public:
  Mesh();

  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;
  // Of what follows bones: one for each vertex, and for each bone the way from the mesh's space into the bone's.
  std::vector<Influence> influences;
  std::vector<mat4> bindings;

  // What is drawn in its place where a pixel is so large, as measured in the mesh's space. A simpler one is made when
  // somebody is first seen from so far away.
  std::function<const Mesh&(float pixel)> farther;
  const Mesh& shownAt(float pixel) const { return farther ? farther(pixel) : *this; }

  void clear();
  void changed() { ++version_; }
  uint64_t id() const { return id_; }            // never used twice
  uint32_t version() const { return version_; }  // grows with each change

  struct Ball {
    vec3 center{0};
    float radius = 0;
  };
  const Ball& bounds() const;  // holds all vertices

private:
  uint64_t id_;
  uint32_t version_ = 1;
  mutable Ball bounds_;
  mutable uint32_t boundsVersion_ = 0;
};

}  // namespace Ostra
