#pragma once

#include <vector>

#include "canvas/Canvas.h"
#include "canvas/Graphic.h"

namespace Ostra {

// What happens to all canvases in each frame: their layout, and where in the order each graphic is drawn.
class CanvasFrame : public Bindable {
public:
  CanvasFrame();

  void add(Canvas& canvas) { canvases_.push_back(canvas); }
  void remove(Canvas& canvas) { std::erase(canvases_, Ref<Canvas>(canvas)); }
  // The topmost ones that run.
  std::vector<Ref<Canvas>> roots() const;

  void layout();
  uint64_t frame() const { return frame_; }  // counts the layouts, from 1

private:
  void placeGraphics(const Object& object, CanvasPlace place);

  std::vector<Ref<Canvas>> canvases_;
  uint64_t frame_ = 1;
};

}  // namespace Ostra
