#include "app/Input.h"

#include <algorithm>

#include "world/Global.h"

namespace Ostra {

bool Input::anyPressed() const {
  return !pressed.empty() || std::ranges::any_of(mousePressed, std::identity()) ||
         std::ranges::any_of(touches, [](const Touch& touch) { return touch.phase == Touch::Phase::Began; });
}

const Touch* Input::finger() const {
  const auto found = actingFinger ? std::ranges::find(touches, *actingFinger, &Touch::finger) : touches.begin();
  return found == touches.end() ? nullptr : &*found;
}

void Input::endFrame() {
  std::erase_if(touches, [](const Touch& touch) { return touch.phase == Touch::Phase::Ended; });
  for (Touch& touch : touches) {
    touch.phase = Touch::Phase::Stationary;
    touch.delta = vec2(0);
  }
  std::fill(std::begin(mousePressed), std::end(mousePressed), false);
  std::fill(std::begin(mouseReleased), std::end(mouseReleased), false);
  mouseDelta = scroll = vec2(0);
  pressed.clear();
  typed.clear();
}

ActingFinger::ActingFinger(std::optional<int> finger) : before_(std::exchange(service<Input>().actingFinger, finger)) {}

ActingFinger::~ActingFinger() { service<Input>().actingFinger = before_; }

}  // namespace Ostra
