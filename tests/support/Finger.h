#pragma once

#include <string_view>

#include "app/Input.h"

namespace Ostra {

class Object;

// Touches the screen for a test, as a player does: what is covered, clipped or switched off is not reached. A path
// ("Panel/Button") names the first such object in the tree and aims at the middle of its rectangle; pixels count from
// the bottom left. Each step takes a frame.
class Finger {
public:
  explicit Finger(int number = 0) : number_(number) {}

  // Fails the test when there is no such object in sight.
  void click(std::string_view path);
  void click(vec2 pixel);
  void press(std::string_view path);
  void press(vec2 pixel);
  void moveTo(vec2 pixel);
  void moveBy(vec2 pixels) { moveTo(at_ + pixels); }
  void release();
  // Presses, moves there in some steps, and lifts the finger.
  void drag(std::string_view path, vec2 pixels, int steps = 5);
  void drag(vec2 from, vec2 to, int steps = 5);

  static vec2 middleOf(std::string_view path);  // in pixels
  static vec2 middleOf(const Object& object);

private:
  int number_;
  vec2 at_{0};
};

// One frame in which text is typed, or a key goes down.
void type(std::string_view text);
void press(Key key);

}  // namespace Ostra
