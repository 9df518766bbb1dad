#include <chrono>
#include <thread>

#include "app/Application.h"
#include "app/Platform.h"
#include "app/Window.h"
#include "drawing/Drawing.h"
#include "drawing/PictureFile.h"
#include "drawing/Renderer.h"
#include "drawing/Shapes.h"
#include "resources/Resources.h"
#include "world/Files.h"
#include "world/Global.h"

using namespace Ostra;
int main(int argc, char** argv) {
  World world;
  Window window("Ostra", 1136, 640, Window::Kind::Offscreen);
  auto cam = makeObject("Camera");
  cam->add<Camera>();
  cam->transform.setPosition({0, 14, -18});
  cam->transform.lookAt({0, 1, 0});
  Shape box; box.color = {0.8f, 0.75f, 0.65f, 1};
  Shape roof; roof.top = {0.2f, 0}; roof.size = {1.2f, 0.5f, 1.2f}; roof.position = {0, 1, 0}; roof.color = {0.6f, 0.25f, 0.2f, 1};
  Shape tower; tower.form = Shape::Form::Cylinder; tower.position = {1.2f, 0, 0}; tower.size = {0.5f, 2, 0.5f}; tower.top = {0.8f, 0.8f};
  Shape ball; ball.form = Shape::Form::Ball; ball.position = {1.2f, 2, 0}; ball.size = vec3(0.6f);
  auto house = makeMesh(std::vector<Shape>{box, roof, tower, ball});
  auto ground = makeObject("Ground");
  auto g = ground->add<MeshRenderer>();
  Shape gs; gs.size = {40, 0.1f, 40}; gs.position = {0, -0.1f, 0}; gs.color = {0.45f, 0.6f, 0.35f, 1};
  g->mesh = makeMesh(gs); g->castsShadow = false;
  for (int i = 0; i < 12; ++i) {
    auto o = makeObject("House");
    auto r = o->add<MeshRenderer>();
    r->mesh = house;
    o->transform.setPosition({(i % 4) * 5 - 8, 0, (i / 4) * 5 - 5});
    o->transform.setLocalScale(vec3(2));
  }
  for (int i = 0; i < 3; ++i) world.step(0.016);
  auto t0 = std::chrono::steady_clock::now();
  for (int i = 0; i < 30; ++i) world.step(0.016);
  fmt::print("{} ms a frame\n", std::chrono::duration<double>(std::chrono::steady_clock::now() - t0).count() / 30 * 1000);
  replaceFile("/tmp/out.png", writePng(*window.picture()));
}
