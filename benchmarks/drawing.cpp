#include <unistd.h>

#include "Bench.h"
#include "app/Window.h"
#include "canvas/Image.h"
#include "canvas/Text.h"
#include "drawing/Drawing.h"
#include "drawing/Renderer.h"
#include "drawing/Shapes.h"
#include "resources/Archive.h"
#include "world/Files.h"

namespace Ostra::bench {
namespace {

constexpr int kInterface = 5;

void makeBoxes(Ref<Object> parent, int count) {
  const std::shared_ptr<Mesh> box = makeMesh(Shape());
  for (int i = 0; i < count; ++i) {
    const Ref<Object> object = makeObject("Box", parent);
    object->add<MeshRenderer>()->mesh = box;
    object->transform.setPosition({i % 50 * 2 - 50, 0, i / 50 * 2});
    object->transform.setLocalScale({1, 1 + i % 5, 1});
  }
}

void makeGraphics(Ref<Object> parent, int count) {
  for (int i = 0; i < count; ++i) {
    const Ref<Object> object = makeObject("Graphic", parent);
    object->layer = kInterface;
    if (i % 4) {
      object->add<Image>()->color = {0.2f, 0.5f, 0.7f, 0.8f};
    } else {
      object->add<Text>()->text = "城池 12";
    }
    RectTransform& rect = RectTransform::of(*object);
    rect.setSizeDelta({50, 26});
    rect.setAnchoredPosition({i % 20 * 54 - 513, i / 20 * 30 - 285});
  }
}

void measureFrame() {
  World world;
  Window window("bench", 1136, 640, Window::Kind::Offscreen);
  const Ref<Object> eye = makeObject("Camera");
  eye->add<Camera>()->layers = ~(1 << kInterface);
  eye->transform.setPosition({0, 40, -40});
  eye->transform.lookAt({0, 0, 25});
  const Ref<Object> flat = makeObject("InterfaceCamera");
  const Ref<Camera> interface = flat->add<Camera>();
  interface->orthographic = true;
  interface->clearsColor = false;
  interface->depth = 1;
  interface->layers = 1 << kInterface;
  const Ref<Object> canvas = makeObject("Canvas");
  canvas->layer = kInterface;
  canvas->add<Canvas>();

  const Ref<Object> boxes = makeObject("Boxes");
  makeBoxes(boxes, 2000);
  makeGraphics(canvas, 400);
  duration("frame_of_2000_boxes_and_400_graphics", "ms", 16, [&] {
    world.step(0.016);
    window.draw();
  });
}

void measureArchives() {
  const World world;
  const auto folder = std::filesystem::temp_directory_path() / fmt::format("ostra-bench-{}", getpid());
  std::vector<std::filesystem::path> files;
  for (int i = 0; i < 1000; ++i) {
    files.push_back(folder / std::to_string(i));
    replaceFile(files.back(), Archive::write({{fmt::format("{}.template.json", i), std::string(3000, 'x')},
                                  {fmt::format("{}.png", i), std::string(4000, 'y')}}));
  }
  ratio(
      "opening_1000_archives_to_reading_them", 5,
      [&] {
        for (const auto& file : files) benchmark::DoNotOptimize(Archive::open(file));
      },
      [&] {
        for (const auto& file : files) benchmark::DoNotOptimize(readFile(file));
      });
  std::filesystem::remove_all(folder);
}

const BenchmarkSuite kDrawing("drawing", [] {
  measureFrame();
  measureArchives();
});

}  // namespace
}  // namespace Ostra::bench
