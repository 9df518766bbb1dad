#include "app/Input.h"

#include <algorithm>

namespace Ostra {

bool Input::anyPressed() const {
  return !pressed.empty() || std::ranges::any_of(mousePressed, std::identity()) ||
         std::ranges::any_of(touches, [](const Touch& touch) { return touch.phase == Touch::Phase::Began; });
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

}  // namespace Ostra
