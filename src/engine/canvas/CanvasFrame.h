#pragma once

#include <vector>

#include "canvas/Canvas.h"
#include "canvas/Graphic.h"

namespace Ostra {

class CanvasGroup;
class LayoutPart;
class Mask;
class ScrollView;

// What happens to all canvases in each frame: their layout, and what holds for each graphic when it is drawn. It keeps
// lists of who has a say in that, and makes them anew only when something on a canvas came, went or was switched.
class CanvasFrame : public Bindable {
public:
  CanvasFrame();

  void add(Canvas& canvas);
  void remove(Canvas& canvas);
  // All graphics on canvases, in tree order, with what holds for them at this moment.
  const std::vector<Graphic*>& placeGraphics();
  bool holds(const Graphic& graphic) const;  // it was on a canvas at the last layout

  void layout();
  void notifyAfterLayout(ScrollView& view);

private:
  // What holds from an object on down, since it has a canvas, a group or a mask.
  struct Level {
    Canvas* canvas;
    const CanvasGroup* group;
    const Mask* mask;
    const CanvasPlace* above;  // none for the topmost canvas
    std::shared_ptr<CanvasPlace> place;
  };
  struct Part {
    Ref<Component> component;
    LayoutPart* part;
  };

  std::vector<Ref<Canvas>> findRoots() const;  // the topmost ones that run, in tree order
  void refresh();                              // the canvases and the lists
  bool isListed() const;                       // nothing changed since the lists were made
  void list(const Object& object, std::shared_ptr<const CanvasPlace> place);
  void arrange();
  void arrangeParts();
  static void settle(const Level& level);

  std::vector<Ref<Canvas>> canvases_, roots_;
  uint64_t listedChanges_ = 0;
  bool canvasesChanged_ = true;
  std::vector<Level> levels_;               // in tree order
  std::vector<Graphic*> graphics_;          // in tree order
  std::vector<Part> parts_;                 // what lies below comes first: how large it is decides on the places above
  std::vector<Ref<ScrollView>> scrolling_;  // to be asked for news after the layout
};

}  // namespace Ostra
