#pragma once

#include <memory>
#include <vector>

#include "drawing/GraphicsCard.h"
#include "drawing/Renderer.h"

namespace Ostra {

// Draws many objects faster than their own renderers would. add() disables the renderer of an object. The object can
// still move, change its colour or be destroyed.
class MeshBatcher : public ComponentWithInstanceList<MeshBatcher> {
public:
  void add(Ref<MeshRenderer> renderer);
  void remove(Ref<MeshRenderer> renderer);  // enables the renderer, so that it draws its object itself
  void clear();                             // removes all renderers

  void onDestroyed() override { clear(); }

  // Copies of one mesh that differ only in transform and tint.
  struct Copies {
    // The properties that all copies share, such as the material. Its matrix is the one that the first copy had when it
    // was added.
    DrawItem sharedItem;
    int32_t layer = 0;
    std::vector<MeshInstance> instances;

    // Transparent copies are merged into this mesh. They are drawn in the order in which they were added.
    std::shared_ptr<Mesh> mergedMesh;
    std::vector<MeshInstance> mergedInstances;
  };
  // Drawing calls updateCopies() of each batcher once per frame.
  static const std::vector<Ref<MeshBatcher>>& all() { return running(); }
  void updateCopies();
  const std::vector<Copies>& copies() const { return copies_; }

private:
  Copies& copiesLike(const DrawItem& item, int32_t layer);
  static void merge(Copies& copies);

  std::vector<Ref<MeshRenderer>> renderers_;
  std::vector<Copies> copies_;
  std::vector<DrawItem> collected_;  // reused to keep its memory
};

}  // namespace Ostra
