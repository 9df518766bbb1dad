#include "Finger.h"

#include "canvas/Canvas.h"
#include "objects/RectTransform.h"
#include "world/Global.h"

namespace Ostra {

namespace {

constexpr double kFrame = 0.02;

// Runs a frame, and then clears the input that belongs to one frame only.
void frame() {
  World::current().step(kFrame);
  service<Input>().endFrame();
}

Ref<Object> findPath(const Object& from, std::string_view path) {
  const size_t slash = path.find('/');
  if (from.activeInTree() && from.name == path.substr(0, slash)) {
    if (slash == std::string_view::npos) return const_cast<Object*>(&from);
    if (const Ref<Object> below = from.child(path.substr(slash + 1))) return below;
  }
  for (const Ref<Object>& child : from.children())
    if (const Ref<Object> found = findPath(*child, path)) return found;
  return {};
}

void place(int finger, vec2 position, Touch::Phase phase) {
  auto& touches = service<Input>().touches;
  auto known = std::find_if(touches.begin(), touches.end(), [&](const Touch& touch) { return touch.finger == finger; });
  if (known == touches.end()) known = touches.insert(known, Touch{finger, position, vec2(0), phase});
  known->delta = position - known->position;
  known->position = position;
  known->phase = phase;
}

void touch(int finger, vec2 position, Touch::Phase phase) {
  place(finger, position, phase);
  frame();
}

}  // namespace

vec2 Finger::middleOf(std::string_view path) {
  Ref<Object> found;
  for (const Ref<Object>& root : rootObjects())
    if (!found) found = findPath(*root, path);
  if (!found) throw Error("Can't touch '{}': there is no such visible object", path);
  return middleOf(*found);
}

vec2 Finger::middleOf(const Object& object) {
  const Ref<Canvas> canvas = object.componentAbove<Canvas>(Search::All);
  if (!canvas) throw Error("Can't touch '{}': the object isn't on a canvas", object.path());
  canvas->root().refresh();
  const Ref<Camera> camera = canvas->root().camera();
  const vec3 middle = object.transform.toWorld({RectTransform::of(const_cast<Object&>(object)).rect().center(), 0});
  return camera ? camera->worldToScreen(middle) : middle;
}

void Finger::press(vec2 pixel) { touch(number_, at_ = pixel, Touch::Phase::Began); }
void Finger::press(std::string_view path) { press(middleOf(path)); }
void Finger::moveTo(vec2 pixel) { touch(number_, at_ = pixel, Touch::Phase::Moved); }
void Finger::release() { touch(number_, at_, Touch::Phase::Ended); }

void Finger::click(vec2 pixel) {
  press(pixel);
  release();
}
void Finger::click(std::string_view path) { click(middleOf(path)); }

void Finger::drag(vec2 from, vec2 to, int steps) {
  press(from);
  for (int i = 1; i <= steps; ++i) moveTo(glm::mix(from, to, static_cast<float>(i) / static_cast<float>(steps)));
  release();
}
void Finger::drag(std::string_view path, vec2 pixels, int steps) {
  const vec2 from = middleOf(path);
  drag(from, from + pixels, steps);
}

void clickTogether(vec2 first, vec2 second) {
  for (const Touch::Phase phase : {Touch::Phase::Began, Touch::Phase::Ended}) {
    place(0, first, phase);
    place(1, second, phase);
    frame();
  }
}

void type(std::string_view text) {
  service<Input>().typed = text;
  frame();
}

void press(Key key) {
  service<Input>().pressed = {key};
  frame();
}

}  // namespace Ostra
