#include "drawing/Mesh.h"

#include <atomic>

namespace Ostra {

Mesh::Mesh() {
  static std::atomic<uint64_t> last = 0;
  id_ = ++last;
}

void Mesh::clear() {
  vertices.clear();
  indices.clear();
  changed();
}

}  // namespace Ostra
