#include "CanvasTest.h"
#include "canvas/CanvasGroup.h"
#include "canvas/CanvasUpdater.h"
#include "canvas/Image.h"
#include "world/Global.h"
#include "world/Random.h"

namespace Ostra {
namespace {

// Changes a tree of canvases and graphics at random. The drawn graphics must always match the current tree.
class CanvasOrder : public CanvasTest {
protected:
  using Seen = std::vector<std::pair<std::string, float>>;  // names and alphas, in the order of the tree

  static void look(const Object& object, float alpha, Seen& seen) {
    if (!object.activeInTree()) return;
    if (const Ref<Canvas> canvas = object.component<Canvas>(); canvas && !canvas->running()) return;
    if (const Ref<CanvasGroup> group = object.component<CanvasGroup>(); group && group->running())
      alpha *= group->alpha;
    if (object.component<Image>()) seen.emplace_back(object.name, alpha);
    for (const Ref<Object>& child : object.children()) look(*child, alpha, seen);
  }

  static Seen drawn() {
    Seen seen;
    for (const Graphic* graphic : service<CanvasUpdater>().updateGraphics())
      seen.emplace_back(graphic->object().name, graphic->place().alpha);
    return seen;
  }

  Ref<Object> any() { return objects_[static_cast<size_t>(random_.whole(0, static_cast<int32_t>(objects_.size())))]; }

  void change() {
    const Ref<Object> one = any(), other = any();
    if (!one) return;
    switch (random_.whole(0, 10)) {
      case 0: return one->setActive(!one->active());
      case 1:
        if (other && !other->isBelow(*one)) one->setParent(other);
        return;
      case 2: return one->setParent(random_.whole(0, 2) ? canvas : nullptr);
      case 3: return one->setPlaceAmongSiblings(static_cast<size_t>(random_.whole(0, 4)));
      case 4:
        if (!one->component<CanvasGroup>()) one->add<CanvasGroup>()->alpha = 0.5f;
        return;
      case 5:
        if (const Ref<CanvasGroup> group = one->component<CanvasGroup>()) destroy(group);
        return;
      case 6:
        if (!one->component<Canvas>()) one->add<Canvas>();
        return;
      case 7:
        if (const Ref<Canvas> own = one->component<Canvas>()) own->setEnabled(!own->enabled());
        return;
      case 8:
        if (random_.whole(0, 4) == 0) destroy(one);
        return;
      default:
        objects_.push_back(makeObject(fmt::format("{}", objects_.size()), one));
        if (random_.whole(0, 4)) objects_.back()->add<Image>();
    }
  }

  std::vector<Ref<Object>> objects_;
  Random random_{7};
};

TEST_F(CanvasOrder, DrawOrderFollowsAllChangesOfTheTree) {
  makeCanvas();
  objects_.push_back(makeObject("0", canvas));
  for (int i = 0; i < 3000; ++i) {
    change();
    if (random_.whole(0, 3)) continue;
    Seen expected;
    for (const Ref<Object>& root : rootObjects())
      root->walk([&](const Object& object) {
        const Ref<Canvas> top = object.component<Canvas>();
        if (top && top->running()) look(object, 1, expected);
        return !top;
      });
    ASSERT_EQ(drawn(), expected) << "after " << i << " changes";
    if (i % 100 == 0) frames();
  }
}

}  // namespace
}  // namespace Ostra
