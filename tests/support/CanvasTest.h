#pragma once

#include "Finger.h"
#include "WorldTest.h"
#include "canvas/Canvas.h"
#include "objects/RectTransform.h"

namespace Ostra {

// Provides a camera for the interface and one canvas at a time.
class CanvasTest : public WorldTest {
protected:
  // match: 1: the canvas is 640 units high; 0: it is 1136 units wide.
  Ref<Object> makeCanvas(int width = 1136, int height = 640, float match = 1);
  // Instantiates a template on the canvas.
  Ref<Object> put(std::string_view templateJson);

  Ref<Object> canvas;
};

}  // namespace Ostra
