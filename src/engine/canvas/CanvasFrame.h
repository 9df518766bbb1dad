#pragma once

#include <vector>

#include "canvas/Canvas.h"
#include "canvas/Graphic.h"

namespace Ostra {

class ScrollView;

// What happens to all canvases in each frame: their layout, and what holds for each graphic when it is drawn.
class CanvasFrame : public Bindable {
public:
  CanvasFrame();

  void add(Canvas& canvas) { canvases_.push_back(canvas); }
  void remove(Canvas& canvas) { std::erase(canvases_, Ref<Canvas>(canvas)); }
  // All graphics on canvases, in tree order, with what holds for them at this moment.
  const std::vector<Graphic*>& placeGraphics();

  void layout();
  void notifyAfterLayout(ScrollView& view);
  uint64_t frame() const { return frame_; }  // counts the layouts, from 1

private:
  std::vector<Ref<Canvas>> roots() const;  // the topmost ones that run, in tree order
  void arrange();
  void arrange(const Object& object);
  void placeGraphics(const Object& object, CanvasPlace place);

  std::vector<Ref<Canvas>> canvases_;
  std::vector<Ref<ScrollView>> scrolling_;  // to be asked for news after the layout
  std::vector<Graphic*> placed_;            // by the last call, in tree order
  uint64_t frame_ = 1;
};

}  // namespace Ostra
