#pragma once

#include <memory>
#include <vector>

#include "drawing/GraphicsCard.h"
#include "drawing/Renderer.h"

namespace Ostra {

// Draws many objects together, instead of asking each renderer for each camera. Their renderers are disabled, but still
// determine the appearance and position: an object may move, change its tint or layer, or be destroyed. While one of
// these renderers is enabled, it draws its object itself.
class MeshBatcher : public ComponentWithInstanceList<MeshBatcher> {
public:
  void add(Ref<MeshRenderer> renderer);
  void remove(Ref<MeshRenderer> renderer);  // enables the renderer, so that it draws its object itself
  void clear();                             // removes all renderers

  void onDestroyed() override { clear(); }

  // Copies of one mesh that differ only in transform and tint.
  struct Copies {
    // The properties that all copies share, such as the material. The matrix is that of the copy that was added first.
    // It tells how far away the copies are, and whether they are mirrored.
    DrawItem sharedItem;
    int32_t layer = 0;
    std::vector<MeshInstance> instances;

    // Only for transparent copies: one mesh with all of them, rebuilt when one of them changes. It is sorted as one
    // item; inside it, the copies are drawn in the order in which their renderers were added.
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
