#pragma once

#include <string_view>

#include "app/Input.h"

namespace Ostra {

class Object;

// Touches the screen like a player: touches don't reach objects that are covered, clipped or disabled. A path such as
// "Panel/Button" selects the first matching object in the tree, and aims at the middle of its rectangle. Pixels count
// from the bottom left. Each step takes a frame.
class Finger {
public:
  explicit Finger(int number = 0) : number_(number) {}

  // Fails the test if the object doesn't exist, or if the first object of the path is inactive.
  void click(std::string_view path);
  void click(vec2 pixel);
  void press(std::string_view path);
  void press(vec2 pixel);
  void moveTo(vec2 pixel);
  void moveBy(vec2 pixels) { moveTo(at_ + pixels); }
  void release();
  // Presses, moves there in `steps` frames, and releases.
  void drag(std::string_view path, vec2 pixels, int steps = 5);
  void drag(vec2 from, vec2 to, int steps = 5);

  static vec2 middleOf(std::string_view path);  // in pixels
  static vec2 middleOf(const Object& object);

private:
  int number_;
  vec2 at_{0};
};

// Clicks with two fingers in the same frames.
void clickTogether(vec2 first, vec2 second);

// Runs one frame in which text is typed or a key is pressed.
void type(std::string_view text);
void press(Key key);

}  // namespace Ostra
