#include "canvas/EventSystem.h"

#include "app/Input.h"
#include "canvas/CanvasUpdater.h"
#include "objects/Objects.h"
#include "world/Global.h"
#include "world/Log.h"

namespace Ostra {

EventSystem::EventSystem() { World::current().at(Stage::Input) += Callback<>(this, &EventSystem::update); }

EventSystem::Pointer& EventSystem::pointer(int finger, PointerEvent::Button button) {
  for (const auto& known : pointers_)
    if (known->event.finger == finger && known->event.button == button) return *known;
  pointers_.push_back(std::make_unique<Pointer>());
  pointers_.back()->event.finger = finger;
  pointers_.back()->event.button = button;
  return *pointers_.back();
}

std::vector<Ref<Graphic>> EventSystem::under(vec2 pixel) const {
  const ScreenSize& screen = service<ScreenSize>();
  if (pixel != glm::clamp(pixel, vec2(0), vec2(screen.width, screen.height))) return {};
  struct HitGraphic {
    Graphic* graphic;
    size_t number;  // position in tree order
  };
  std::vector<HitGraphic> found;
  const Canvas* canvas = nullptr;
  Ray ray;
  for (Graphic* graphic : service<CanvasUpdater>().updateGraphics()) {
    const InheritedCanvasState& place = graphic->place();
    if (!graphic->raycastTarget || !place.touchable || !graphic->running()) continue;
    if (place.clip && !place.clip->contains(pixel)) continue;
    if (canvas != place.root.get()) {
      canvas = place.root.get();
      const Ref<Camera> camera = canvas->camera();
      ray = camera ? camera->screenRay(pixel) : Ray{{pixel, 0}, {0, 0, 1}};
    }
    const auto point = pointOnPlane(graphic->transform().matrix(), ray);
    if (point && graphic->rect().contains(*point)) found.push_back({graphic, found.size()});
  }
  // The graphic that is drawn last is in front.
  const auto order = [](const HitGraphic& each) {
    const Canvas& canvas = *each.graphic->place().root;
    const Ref<Camera> camera = canvas.camera();
    return std::tuple(camera ? camera->depth : 0, each.graphic->sortingLayer(), each.graphic->sortingOrder(),
        -canvas.planeDistance(), each.number);
  };
  std::sort(found.begin(), found.end(), [&](const HitGraphic& a, const HitGraphic& b) { return order(a) > order(b); });
  std::vector<Ref<Graphic>> frontToBack;
  for (const HitGraphic& each : found) frontToBack.push_back(each.graphic);
  return frontToBack;
}

void EventSystem::update() {
  const Input input = service<Input>();  // a copy, because handlers may change it
  endLostTouches(input);
  endLostMousePresses(input);
  if (input.touches.empty())
    updateMouse(input);
  else
    updateTouches(input);
}

// If a finger disappears from the input without being lifted, its press is interrupted.
void EventSystem::endLostTouches(const Input& input) {
  const auto isLost = [&](const std::unique_ptr<Pointer>& pointer) {
    return pointer->event.finger != PointerEvent::kMouse &&
           std::none_of(input.touches.begin(), input.touches.end(),
               [&](const Touch& touch) { return touch.finger == pointer->event.finger; });
  };
  for (auto lost = pointers_.begin(); (lost = std::find_if(lost, pointers_.end(), isLost)) != pointers_.end();) {
    const std::unique_ptr<Pointer> pointer = std::move(*lost);
    lost = pointers_.erase(lost);
    interrupt(*pointer);
    enter(*pointer, {});
  }
}

// The mouse is ignored while a finger is on the screen. If a mouse button is released meanwhile, its press is
// interrupted. The same happens if the window loses the focus.
void EventSystem::endLostMousePresses(const Input& input) {
  for (size_t i = 0; i < pointers_.size(); ++i) {
    Pointer& pointer = *pointers_[i];
    const size_t button = static_cast<size_t>(pointer.event.button);
    if (pointer.event.finger != PointerEvent::kMouse || !pointer.held) continue;
    if (input.mouseHeld[button] || input.mouseReleased[button]) continue;
    interrupt(pointer);
  }
}

void EventSystem::updateTouches(const Input& input) {
  for (const Touch& touch : input.touches) {
    const ActingFinger acting(touch.finger);
    Pointer& finger = pointer(touch.finger, PointerEvent::Button::Left);
    if (!finger.held) finger.event.position = touch.position;
    move(finger, touch.position);
    if (!finger.held) press(finger);
    if (touch.phase != Touch::Phase::Ended) continue;
    release(finger);
    enter(finger, {});
    std::erase_if(pointers_, [&](const auto& each) { return each.get() == &finger; });
  }
}

void EventSystem::updateMouse(const Input& input) {
  // Until the mouse is used, it doesn't hover over anything.
  const bool used = input.mouseDelta != vec2(0) || input.mousePressed[0] || input.mousePressed[1] ||
                    input.mousePressed[2] || input.scroll != vec2(0);
  mouseSeen_ = mouseSeen_ || used;
  if (!mouseSeen_) return;
  for (const auto button : {PointerEvent::Button::Left, PointerEvent::Button::Right, PointerEvent::Button::Middle}) {
    const size_t i = static_cast<size_t>(button);
    if (i > 0 && !input.mouseHeld[i] && !input.mousePressed[i] && !input.mouseReleased[i]) continue;
    Pointer& mouse = pointer(PointerEvent::kMouse, button);
    move(mouse, input.mouse);
    if (input.mousePressed[i] && !mouse.held) press(mouse);
    if (input.mouseReleased[i] && mouse.held) release(mouse);
  }
  if (input.scroll == vec2(0)) return;
  PointerEvent event = pointer(PointerEvent::kMouse, PointerEvent::Button::Left).event;
  event.scroll = input.scroll;
  if (const Ref<Object> scrolled = handlerOf(event.hit, PointerEventKind::Scroll))
    send(*scrolled, PointerEventKind::Scroll, event);
}

void EventSystem::move(Pointer& pointer, vec2 position) {
  PointerEvent& event = pointer.event;
  event.delta = position - event.position;
  event.position = position;
  const std::vector<Ref<Graphic>> under = this->under(position);
  event.hit = under.empty() ? Ref<Object>() : Ref<Object>(under.front()->object());
  if (event.button == PointerEvent::Button::Left) enter(pointer, event.hit);
  if (pointer.held && event.delta != vec2(0)) drag(pointer);
}

// Entering an object also enters its ancestors. The pointer leaves an object when it is over neither the object nor a
// descendant.
void EventSystem::enter(Pointer& pointer, Ref<Object> object) {
  std::vector<Ref<Object>> inside;
  for (Ref<Object> each = object; each; each = each->parent()) inside.push_back(each);
  if (inside == pointer.inside) return;
  const std::vector<Ref<Object>> before = std::exchange(pointer.inside, inside);
  const auto isIn = [](const std::vector<Ref<Object>>& list, const Ref<Object>& object) {
    return std::find(list.begin(), list.end(), object) != list.end();
  };
  for (const Ref<Object>& left : before)
    if (left && !isIn(inside, left)) send(*left, PointerEventKind::Exit, pointer.event);
  for (const Ref<Object>& entered : inside)
    if (entered && !isIn(before, entered)) send(*entered, PointerEventKind::Enter, pointer.event);
}

void EventSystem::press(Pointer& pointer) {
  PointerEvent& event = pointer.event;
  pointer.held = true;
  event.pressPosition = event.position;
  event.delta = vec2(0);
  event.canClick = true;
  event.isInterrupted = false;
  if (selected_ && !(event.hit && event.hit->isBelow(*selected_))) select({});

  pointer.clickable = handlerOf(event.hit, PointerEventKind::Click);
  event.dragged = handlerOf(event.hit, PointerEventKind::Drag);
  if (event.dragged) send(*event.dragged, PointerEventKind::BeforeDrag, event);
  event.pressed = handlerOf(event.hit, PointerEventKind::Down);
  if (event.pressed)
    send(*event.pressed, PointerEventKind::Down, event);
  else
    event.pressed = pointer.clickable;
}

void EventSystem::drag(Pointer& pointer) {
  PointerEvent& event = pointer.event;
  if (!event.dragged) return;
  if (!event.dragging) {
    if (glm::distance(event.position, event.pressPosition) < kDragThreshold) return;
    event.dragging = true;
    send(*event.dragged, PointerEventKind::BeginDrag, event);
  }
  if (event.dragged) send(*event.dragged, PointerEventKind::Drag, event);
}

void EventSystem::cancelClicks() {
  for (const auto& pointer : pointers_) {
    if (!pointer->held || pointer->event.dragging) continue;
    pointer->event.dragging = true;
    pointer->event.dragged = {};  // no object has got a BeginDrag event
  }
}

void EventSystem::release(Pointer& pointer) {
  PointerEvent& event = pointer.event;
  pointer.held = false;
  const bool clicks = pointer.clickable && event.canClick && !event.dragging &&
                      handlerOf(event.hit, PointerEventKind::Click) == pointer.clickable;
  if (event.pressed) send(*event.pressed, PointerEventKind::Up, event);
  if (clicks && pointer.clickable) send(*pointer.clickable, PointerEventKind::Click, event);
  if (event.dragging && event.dragged) send(*event.dragged, PointerEventKind::EndDrag, event);
  event.dragging = false;
  event.pressed = event.dragged = pointer.clickable = {};
}

void EventSystem::interrupt(Pointer& pointer) {
  pointer.event.canClick = false;
  pointer.event.isInterrupted = true;
  release(pointer);
}

void EventSystem::select(Ref<Object> object) {
  if (selected_ == object) return;
  const Ref<Object> before = std::exchange(selected_, object);
  if (!before) return;
  for (DeselectHandler* handler : before->components<DeselectHandler>()) {
    try {
      handler->OnDeselect();
    } catch (...) {
      Log::currentException(fmt::format("OnDeselect of {}", pathOf(before)));
    }
  }
}

}  // namespace Ostra
