#pragma once

#include <memory>
#include <vector>

#include "drawing/GraphicsCard.h"
#include "drawing/Renderer.h"

namespace Ostra {

// Draws many things together, instead of asking each of them for each camera. Their own renderers are switched off, but
// still say how they look and where they are: a thing may move, change its tint or its layer, or vanish. One that
// somebody switches on draws itself for as long.
class MeshBaker : public InstanceList<MeshBaker> {
public:
  void add(Ref<MeshRenderer> thing);
  void remove(Ref<MeshRenderer> thing);  // it draws itself again
  void clear();                          // all do

  void onDestroyed() override { clear(); }

  // Copies of one mesh that look alike.
  struct Copies {
    DrawItem look;  // without a place and a tint
    int32_t layer = 0;
    std::vector<Instance> places;

    // Of what one sees through, the order counts. So that there is none among these, they become one mesh, which is
    // made anew when one of them has changed.
    std::shared_ptr<Mesh> whole;
    std::vector<Instance> placesInWhole;
  };
  // For the Drawing: it looks at all things once a frame.
  static const std::vector<Ref<MeshBaker>>& all() { return running(); }
  void look();
  const std::vector<Copies>& copies() const { return copies_; }

private:
  Copies& copiesLike(const DrawItem& item, int32_t layer);
  static void merge(Copies& copies);

  std::vector<Ref<MeshRenderer>> things_;
  std::vector<Copies> copies_;
  std::vector<DrawItem> collected_;  // kept for its memory
};

}  // namespace Ostra
