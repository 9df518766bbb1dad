#pragma once

#include <set>
#include <string>
#include <vector>

#include "values/Geometry.h"

namespace Ostra {

// Keys that the client asks for; letters by their character, see keyOf(). All others are one.
enum class Key {
  Other,
  Escape = 128,
  Return,
  KeypadEnter,
  Space,
  Backspace,
  Delete,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  Tab,
  LeftShift,
  LeftControl,
  KeypadPeriod,
  Keypad0,
  Keypad1,
  Keypad2,
  Keypad3,
  Keypad4,
  Keypad5,
  Keypad6,
  Keypad7,
  Keypad8,
  Keypad9
};

constexpr Key keyOf(char letter) { return static_cast<Key>(letter); }  // a small one

struct Touch {
  enum class Phase { Began, Moved, Stationary, Ended };
  int finger = 0;
  vec2 position{0};
  vec2 delta{0};
  Phase phase = Phase::Began;
};

// What fingers, mouse and keys do in this frame. The window fills it, and so do tests; positions are in pixels of the
// screen. A finger that was lifted is still listed in the frame in which it was.
struct Input {
  std::vector<Touch> touches;
  vec2 mouse{0};
  vec2 mouseDelta{0};
  bool mouseHeld[3] = {}, mousePressed[3] = {}, mouseReleased[3] = {};  // left, right, middle
  vec2 scroll{0};
  std::set<Key> held, pressed;  // pressed: went down in this frame
  std::string typed;            // text entered in this frame
  std::string composing;        // what an input method has not settled yet: "ni hao"
  Rect writing;  // on the screen: where the text goes, so that an input method offers its words beside it

  // Whether a key, a button of the mouse or a finger went down in this frame.
  bool anyPressed() const;

  // The first finger, else the mouse.
  vec2 pointer() const { return touches.empty() ? mouse : touches.front().position; }
  // Forgets what was true for one frame only: lifted fingers, pressed keys, typed text.
  void endFrame();
};

}  // namespace Ostra
