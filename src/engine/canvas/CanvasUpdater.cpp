#include "canvas/CanvasUpdater.h"

#include "canvas/CanvasGroup.h"
#include "canvas/ScrollView.h"
#include "objects/Objects.h"
#include "world/Log.h"
#include "world/World.h"

namespace Ostra {

namespace {

// Returns the smallest axis-aligned rectangle on the screen that contains the given one.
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

CanvasUpdater::CanvasUpdater() { World::current().at(Stage::Layout) += Callback<>(this, &CanvasUpdater::layout); }

void CanvasUpdater::add(Canvas& canvas) {
  canvases_.push_back(canvas);
  canvasesChanged_ = true;
}

void CanvasUpdater::remove(Canvas& canvas) {
  std::erase(canvases_, Ref<Canvas>(canvas));
  canvasesChanged_ = true;
}

void CanvasUpdater::notifyAfterLayout(ScrollView& view) { scrolling_.push_back(view); }

bool CanvasUpdater::holds(const Graphic& graphic) const {
  return graphic.place_->root && World::current().objects().isWatched(graphic.object());
}

// --- The lists of the objects on canvases.

std::vector<Ref<Canvas>> CanvasUpdater::findRoots() const {
  std::vector<Ref<Canvas>> roots;
  for (const Ref<Canvas>& canvas : canvases_)
    if (canvas && canvas->isRoot()) roots.push_back(canvas);
  std::sort(roots.begin(), roots.end(),
      [](const Ref<Canvas>& a, const Ref<Canvas>& b) { return a->object().comesBefore(b->object()); });
  return roots;
}

bool CanvasUpdater::isListed() const {
  return !canvasesChanged_ && listedChanges_ == World::current().objects().watchedChanges();
}

void CanvasUpdater::refresh() {
  std::vector<Ref<Canvas>> roots = findRoots();
  for (const Ref<Canvas>& canvas : roots) canvas->refresh();
  if (isListed() && roots == roots_) return;
  roots_ = std::move(roots);
  modifiers_.clear();
  graphics_.clear();
  parts_.clear();
  Objects& objects = World::current().objects();
  objects.watchNone();
  for (const Ref<Canvas>& canvas : roots_) addToLists(canvas->object(), nullptr);
  listedChanges_ = objects.watchedChanges();
  canvasesChanged_ = false;
}

void CanvasUpdater::addToLists(const Object& object, std::shared_ptr<const InheritedCanvasState> place) {
  if (!object.activeInTree()) return;
  World::current().objects().watch(object);
  const Ref<Canvas> canvas = object.component<Canvas>();
  const Ref<CanvasGroup> group = object.component<CanvasGroup>();
  const Ref<Mask> mask = object.component<Mask>();
  if (canvas && !canvas->running()) {
    place = InheritedCanvasState::nowhere();
  } else if ((canvas || group || mask) && place != InheritedCanvasState::nowhere()) {
    modifiers_.push_back(
        {canvas.get(), group.get(), mask.get(), place.get(), std::make_shared<InheritedCanvasState>()});
    place = modifiers_.back().place;
  }
  if (const Ref<Graphic> graphic = object.component<Graphic>()) {
    graphic->place_ = place;
    if (place != InheritedCanvasState::nowhere()) graphics_.push_back(graphic.get());
  }
  for (size_t i = 0; i < object.childCount(); ++i) addToLists(*object.child(i), place);
  object.eachComponent<LayoutPart>(
      [&](Component& component, LayoutPart& part) { parts_.push_back({component, &part}); });
}

// --- Each frame.

void CanvasUpdater::layout() {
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
  updateGraphics();
}

// Arranging may add or destroy objects. New ones are arranged in a second pass.
void CanvasUpdater::arrange() {
  arrangeParts();
  if (!isListed()) arrangeParts();
}

void CanvasUpdater::arrangeParts() {
  scrolling_.clear();
  refresh();
  for (size_t i = 0; i < parts_.size(); ++i) {
    const auto [component, part] = parts_[i];
    if (!component || !component->running()) continue;
    try {
      part->arrange();
    } catch (...) {
      Log::currentException("Updating the layout of " + (component ? component->path() : "a destroyed component"));
    }
  }
}

const std::vector<Graphic*>& CanvasUpdater::updateGraphics() {
  refresh();
  for (const InheritedStateModifier& modifier : modifiers_) updateInherited(modifier);
  return graphics_;
}

void CanvasUpdater::updateInherited(const InheritedStateModifier& modifier) {
  InheritedCanvasState& place = *modifier.place;
  place = modifier.above
              ? *modifier.above
              : InheritedCanvasState{.root = *modifier.canvas, .pixelsPerUnit = modifier.canvas->scaleFactor()};
  if (modifier.canvas && (modifier.canvas->overrideSorting || !modifier.above)) {
    place.sortingLayer = modifier.canvas->sortingLayer;
    place.sortingOrder = modifier.canvas->sortingOrder;
  }
  if (modifier.group && modifier.group->running()) {
    place.alpha *= modifier.group->alpha;
    place.touchable = place.touchable && modifier.group->blocksRaycasts;
  }
  if (modifier.mask && modifier.mask->running()) {
    const Rect area = onScreen(RectTransform::of(modifier.mask->object()), *place.root);
    place.clip = place.clip ? overlap(*place.clip, area) : area;
  }
}

}  // namespace Ostra
