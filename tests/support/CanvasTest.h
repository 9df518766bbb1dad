#pragma once

#include "Finger.h"
#include "WorldTest.h"
#include "canvas/Canvas.h"
#include "canvas/RectTransform.h"

namespace Ostra {

// With an interface camera, and one canvas at a time for what a test puts on it.
class CanvasTest : public WorldTest {
protected:
  // 640 units high when `match` is 1, 1136 wide when it is 0.
  Ref<Object> makeCanvas(int width = 1136, int height = 640, float match = 1);
  // On the canvas: what the text describes.
  Ref<Object> put(std::string_view templateJson);

  Ref<Object> canvas;
};

}  // namespace Ostra
