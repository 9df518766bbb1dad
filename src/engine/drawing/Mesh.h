#pragma once

#include <cstdint>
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

// Triangles, three indices each, front side clockwise. Call changed() after editing one that was drawn.
class Mesh : public Asset {
public:
  Mesh();

  std::vector<Vertex> vertices;
  std::vector<uint32_t> indices;

  void clear();
  void changed() { ++version_; }
  uint64_t id() const { return id_; }            // never used twice
  uint32_t version() const { return version_; }  // grows with each change

private:
  uint64_t id_;
  uint32_t version_ = 0;
};

}  // namespace Ostra
