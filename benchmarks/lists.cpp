#include "Bench.h"
#include "canvas/CanvasGroup.h"
#include "canvas/Image.h"
#include "canvas/LayoutGroup.h"
#include "canvas/Text.h"
#include "ui/widgets/ScrollViewLoop.h"
#include "world/World.h"

namespace Ostra::bench {
namespace {

constexpr int kEntries = 10'000;
constexpr float kViewHeight = 600, kPitch = 80;
constexpr int kFitting = 8;  // rows that fill the view, the last one only partly visible
constexpr int kBeyond = 2;   // rows that the list has in addition

// A typical list of the game. Each row is a card with an icon, a name and a number.
Ref<ScrollViewLoop> makeList(Ref<Object> canvas) {
  const Ref<Object> view = makeObject("List", canvas);
  RectTransform::of(*view).setSizeDelta({400, kViewHeight});
  view->add<Mask>();
  const Ref<ScrollViewLoop> list = view->add<ScrollViewLoop>();
  list->horizontal = false;
  list->inertia = false;
  list->ChildSize = {400, kPitch - 10};
  list->Spacing = 10;
  list->MaxCount = kEntries;

  const Ref<Object> content = makeObject("Content", view);
  RectTransform& top = RectTransform::of(*content);
  top.setAnchors({0, 1}, {1, 1});
  top.setPivot({0.5f, 1});
  list->content = top;
  const Ref<VerticalLayout> layout = content->add<VerticalLayout>();
  layout->spacing = 10;
  layout->fitHeight = true;
  for (int i = 0; i < kFitting + kBeyond; ++i) {
    const Ref<Object> card = makeObject("Card", content);
    card->add<Image>();
    RectTransform::of(*card).setSizeDelta(list->ChildSize);
    makeObject("Icon", card)->add<Image>();
    makeObject("Name", card)->add<Text>();
    makeObject("Number", card)->add<Text>();
  }
  list->OnUpdateItem = [](int32_t index, Ref<Object> card) {
    card->child("Name")->component<Text>()->text = fmt::format("第{}名弓箭手", index);
    card->child("Number")->component<Text>()->text = std::to_string(index * 7);
  };
  list->InitScrollView(0, true);
  return list;
}

const BenchmarkSuite kLists("screens", [] {
  World world;
  makeObject("UICamera")->add<Camera>()->orthographic = true;
  const Ref<Object> canvas = makeObject("Canvas");
  canvas->add<Canvas>();
  const Ref<ScrollViewLoop> list = makeList(canvas);

  // Scrolls from one end to the other and back, several rows per frame, and collects all draw items.
  float way = 2.5f * kPitch;
  std::vector<DrawItem> items;
  duration("scrolling_10000_entries", "ms", 4, [&] {
    if (list->UpIndex() == 0) way = std::abs(way);
    if (list->UpIndex() >= kEntries - kFitting - kBeyond) way = -std::abs(way);
    list->ChangePosition(way);
    world.step(1 / 30.0);
    items.clear();
    canvas->eachRunning<Drawable>([&](Component&, Drawable& drawable) { drawable.collect(items); });
    benchmark::DoNotOptimize(items.data());
  });
  const float seen = std::ceil(kViewHeight / kPitch);
  printResult("rows_beyond_the_view", static_cast<float>(list->content->object().childCount()) - seen, "rows", 2);
});

}  // namespace
}  // namespace Ostra::bench
