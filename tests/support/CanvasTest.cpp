#include "CanvasTest.h"

#include "world/Global.h"

namespace Ostra {

Ref<Object> CanvasTest::makeCanvas(int width, int height, float match) {
  service<ScreenSize>() = {width, height};
  if (!Camera::find("UICamera")) {
    const Ref<Camera> camera = makeObject("UICamera")->add<Camera>();
    camera->orthographic = true;
    camera->transform().setPosition({0, 1000, 0});
  }
  destroyNow(canvas);
  canvas = makeObject("Canvas");
  canvas->add<CanvasScaler>()->setMatchWidthOrHeight(match);
  canvas->add<Canvas>();
  return canvas;
}

Ref<Object> CanvasTest::put(std::string_view json) {
  if (!canvas) makeCanvas();
  return instantiate(*Template::read("test", parseJson(json, "test")), canvas);
}

}  // namespace Ostra
