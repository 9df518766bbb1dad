#include "Bench.h"
#include "canvas/CanvasUpdater.h"
#include "canvas/EventSystem.h"
#include "canvas/Image.h"
#include "canvas/LayoutGroup.h"
#include "canvas/Text.h"
#include "world/Global.h"

namespace Ostra::bench {
namespace {

using benchmark::DoNotOptimize;

// A typical screen of the game: a hundred cards in a grid, each with a frame, an icon, a name and a number.
std::vector<Ref<Text>> makeScreen(Ref<Object> canvas) {
  const Ref<Object> list = makeObject("List", canvas);
  RectTransform::of(*list).setSizeDelta({1100, 600});
  const Ref<GridLayout> grid = list->add<GridLayout>();
  grid->cellSize = {100, 55};
  grid->spacing = {10, 5};
  std::vector<Ref<Text>> texts;
  for (int i = 0; i < 100; ++i) {
    const Ref<Object> card = makeObject("Card", list);
    card->add<Image>();
    makeObject("Icon", card)->add<Image>();
    texts.push_back(makeObject("Name", card)->add<Text>());
    texts.back()->text = "弓箭手";
    texts.push_back(makeObject("Number", card)->add<Text>());
    texts.back()->text = "1200";
  }
  return texts;
}

const BenchmarkSuite kCanvas("canvas", [] {
  const World world;
  const Ref<Camera> camera = makeObject("UICamera")->add<Camera>();
  camera->orthographic = true;
  const Ref<Object> canvas = makeObject("Canvas");
  canvas->add<Canvas>();
  const std::vector<Ref<Text>> texts = makeScreen(canvas);
  CanvasUpdater& frame = service<CanvasUpdater>();

  duration("layout_and_hit_of_400_graphics", "ms", 0.2, [&] {
    frame.layout();
    DoNotOptimize(service<EventSystem>().under({500, 300}));
  });

  // Compares 400 changes and a layout with a layout alone: all changes of a frame must cause only one layout.
  const Ref<GridLayout> grid = canvas->child("List")->component<GridLayout>();
  int round = 0;
  const auto layOut = [&] {
    grid->padding.x = static_cast<float>(++round % 2);  // all cards move
    frame.layout();
    for (const Ref<Text>& text : texts) DoNotOptimize(text->layout());
  };
  ratio(
      "400_writes_and_a_layout_to_a_layout", 1.2,
      [&] {
        for (const Ref<Text>& text : texts) {
          text->color.a = static_cast<float>(round % 2);
          RectTransform::of(text->object()).setSizeDelta({100, static_cast<float>(20 + round % 2)});
        }
        layOut();
      },
      layOut);
});

}  // namespace
}  // namespace Ostra::bench
