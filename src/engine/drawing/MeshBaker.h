#pragma once

#include <memory>
#include <vector>

#include "drawing/GraphicsCard.h"
#include "drawing/Renderer.h"

namespace Ostra {

// Draws many objects together, instead of asking each renderer for each camera. Their renderers are disabled, but still
// determine look and position: an object may move, change its tint or layer, or be destroyed. If a renderer is enabled,
// it draws itself for that time.
class MeshBaker : public TrackedComponent<MeshBaker> {
public:
  void add(Ref<MeshRenderer> thing);
  void remove(Ref<MeshRenderer> thing);  // its renderer draws it again
  void clear();                          // removes all

  void onDestroyed() override { clear(); }

  // Copies of one mesh with the same look.
  struct Copies {
    DrawItem look;  // without position and tint
    int32_t layer = 0;
    std::vector<Instance> places;

    // Transparent copies must be drawn in order. To avoid sorting, they are merged into one mesh, which is rebuilt when
    // one of them changes.
    std::shared_ptr<Mesh> whole;
    std::vector<Instance> placesInWhole;
  };
  // Drawing calls updateCopies() of each baker once per frame.
  static const std::vector<Ref<MeshBaker>>& all() { return running(); }
  void updateCopies();
  const std::vector<Copies>& copies() const { return copies_; }

private:
  Copies& copiesLike(const DrawItem& item, int32_t layer);
  static void merge(Copies& copies);

  std::vector<Ref<MeshRenderer>> things_;
  std::vector<Copies> copies_;
  std::vector<DrawItem> collected_;  // reused to keep its memory
};

}  // namespace Ostra
