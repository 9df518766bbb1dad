#include "canvas/CanvasFrame.h"

#include "canvas/CanvasGroup.h"
#include "canvas/ScrollView.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

namespace {

// The smallest upright rectangle of the screen that holds the given one.
Rect onScreen(const RectTransform& area, const Canvas& root) {
  const Rect rect = area.rect();
  const Ref<Camera> camera = root.camera();
  vec2 low(std::numeric_limits<float>::max()), high(std::numeric_limits<float>::lowest());
  for (const vec2 corner : {vec2(0, 0), vec2(1, 0), vec2(0, 1), vec2(1, 1)}) {
    const vec3 world = area.transform().toWorld({rect.x + rect.width * corner.x, rect.y + rect.height * corner.y, 0});
    const vec2 pixel = camera ? camera->worldToScreen(world) : world;
    low = glm::min(low, pixel);
    high = glm::max(high, pixel);
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

Rect overlap(const Rect& a, const Rect& b) {
  const float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  return {x, y, std::max(std::min(a.x + a.width, b.x + b.width) - x, 0.0f),
      std::max(std::min(a.y + a.height, b.y + b.height) - y, 0.0f)};
}

}  // namespace

CanvasFrame::CanvasFrame() { World::current().at(Stage::Layout) += Callback<>(this, &CanvasFrame::layout); }

std::vector<Ref<Canvas>> CanvasFrame::roots() const {
  std::vector<Ref<Canvas>> roots;
  for (const Ref<Canvas>& canvas : canvases_)
    if (canvas && canvas->isRoot()) roots.push_back(canvas);
  std::sort(roots.begin(), roots.end(),
      [](const Ref<Canvas>& a, const Ref<Canvas>& b) { return a->object().comesBefore(b->object()); });
  return roots;
}

void CanvasFrame::notifyAfterLayout(ScrollView& view) { scrolling_.push_back(view); }

void CanvasFrame::layout() {
  ++frame_;
  arrange();
  bool changed = false;
  for (const Ref<ScrollView>& view : std::vector(scrolling_)) {
    try {
      if (view && view->notify()) changed = true;
    } catch (...) {
      Log::currentException(fmt::format("Scrolling {}", view ? view->path() : "a view that was destroyed"));
      changed = true;
    }
  }
  if (changed) arrange();
  placeGraphics();
}

void CanvasFrame::arrange() {
  scrolling_.clear();
  const std::vector<Ref<Canvas>> canvases = roots();
  for (const Ref<Canvas>& canvas : canvases) canvas->refresh();
  for (const Ref<Canvas>& canvas : canvases)
    if (canvas) arrange(canvas->object());  // a list that was filled before may have ended it
}

// What lies below comes first: how large it is decides on the places above.
void CanvasFrame::arrange(const Object& object) {
  if (!object.activeInTree()) return;
  // A list may end whatever it likes while it fills itself.
  for (size_t i = 0; i < object.childCount() && !object.isEnding(); ++i) arrange(*object.child(i));
  object.eachComponent<LayoutPart>([](const Component& component, LayoutPart& part) {
    if (!component.running() || component.isEnding()) return;
    try {
      part.arrange();
    } catch (...) {
      Log::currentException("The layout of " + component.path());
    }
  });
}

const std::vector<Graphic*>& CanvasFrame::placeGraphics() {
  placed_.clear();
  for (const Ref<Canvas>& canvas : roots()) {
    canvas->refresh();
    CanvasPlace place;
    place.root = canvas;
    place.pixelsPerUnit = canvas->scaleFactor();
    placeGraphics(canvas->object(), place);
  }
  return placed_;
}

void CanvasFrame::placeGraphics(const Object& object, CanvasPlace place) {
  if (!object.activeInTree()) return;
  if (const Ref<Canvas> canvas = object.component<Canvas>()) {
    if (!canvas->running()) return;
    if (canvas->overrideSorting || canvas == place.root) {
      place.sortingLayer = canvas->sortingLayer;
      place.sortingOrder = canvas->sortingOrder;
    }
  }
  if (const Ref<CanvasGroup> group = object.component<CanvasGroup>(); group && group->running()) {
    place.alpha *= group->alpha;
    place.touchable = place.touchable && group->blocksRaycasts;
  }
  if (const Ref<Mask> mask = object.component<Mask>(); mask && mask->running()) {
    const Rect area = onScreen(RectTransform::of(mask->object()), *place.root);
    place.clip = place.clip ? overlap(*place.clip, area) : area;
  }
  if (const Ref<Graphic> graphic = object.component<Graphic>()) {
    graphic->place_ = place;
    graphic->placedInFrame_ = frame_;
    placed_.push_back(graphic.get());
  }
  for (size_t i = 0; i < object.childCount(); ++i) placeGraphics(*object.child(i), place);
}

}  // namespace Ostra
