#pragma once

#include <vector>

#include "canvas/Canvas.h"
#include "canvas/Graphic.h"

namespace Ostra {

class CanvasGroup;
class LayoutPart;
class Mask;
class ScrollView;

// Updates the layout of all canvases once per frame, and the properties that graphics inherit. Keeps lists of the
// components on canvases, so that it doesn't have to search the object tree in each frame.
class CanvasUpdater : public CallbackReceiver {
public:
  CanvasUpdater();

  void add(Canvas& canvas);
  void remove(Canvas& canvas);
  // Updates the inherited properties of all graphics on canvases. Returns the graphics in tree order.
  const std::vector<Graphic*>& updateGraphics();
  bool holds(const Graphic& graphic) const;  // true if the graphic was on a canvas at the last layout

  void layout();
  void notifyAfterLayout(ScrollView& view);  // calls view.notify() after the current layout

private:
  // An object with a canvas, group or mask, which changes the inherited properties of the graphics on this object and
  // below it.
  struct InheritedStateModifier {
    Canvas* canvas;
    const CanvasGroup* group;
    const Mask* mask;
    const InheritedCanvasState* above;  // what the object itself inherits; null for a root canvas
    std::shared_ptr<InheritedCanvasState> place;
  };
  struct ListedLayoutPart {
    Ref<Component> component;
    LayoutPart* part;
  };

  std::vector<Ref<Canvas>> findRoots() const;  // running root canvases, in tree order
  // Updates the size and position of the root canvases. Rebuilds `modifiers_`, `graphics_` and `parts_` if they are out
  // of date.
  void refresh();
  bool isListed() const;  // true if `modifiers_`, `graphics_` and `parts_` are up to date
  void addToLists(const Object& object, std::shared_ptr<const InheritedCanvasState> place);
  void arrange();
  void arrangeParts();
  static void updateInherited(const InheritedStateModifier& modifier);

  std::vector<Ref<Canvas>> canvases_, roots_;
  uint64_t listedChanges_ = 0;
  bool canvasesChanged_ = true;
  std::vector<InheritedStateModifier> modifiers_;  // in tree order
  std::vector<Graphic*> graphics_;                 // in tree order
  // The components that take part in the layout. Children come first, because the layout of their parents depends on
  // their size.
  std::vector<ListedLayoutPart> parts_;
  std::vector<Ref<ScrollView>> scrolling_;  // scroll views that are notified after the layout
};

}  // namespace Ostra
