#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "values/Geometry.h"

namespace Ostra {

// The keys that the client uses. Letters aren't listed: keyOf('a') is the key A. Both Shift keys are `LeftShift`, both
// Ctrl keys `LeftControl`. All other keys are `Other`. The keys from `LeftShift` on write text, see writesText().
enum class Key {
  Other,
  Escape = 128,
  Return,
  KeypadEnter,
  Backspace,
  Delete,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  Tab,
  LeftControl,
  LeftShift,
  Space,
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

constexpr Key keyOf(char letter) { return static_cast<Key>(letter); }  // for lower-case letters

// Returns whether the key writes text or, like Shift, changes the text that other keys write.
constexpr bool writesText(Key key) { return key < Key::Escape || key >= Key::LeftShift; }

struct Touch {
  enum class Phase { Began, Moved, Stationary, Ended };
  int finger = 0;
  vec2 position{0};
  vec2 delta{0};
  Phase phase = Phase::Began;
};

// The state of fingers, mouse and keys in this frame. The window sets it; tests may set it, too. Positions are in
// pixels from the bottom left. A lifted finger stays in `touches` until the end of the frame.
struct Input {
  std::vector<Touch> touches;
  vec2 mouse{0};
  vec2 mouseDelta{0};
  bool mouseHeld[3] = {}, mousePressed[3] = {}, mouseReleased[3] = {};  // left, right, middle
  vec2 scroll{0};
  std::set<Key> held;
  std::multiset<Key> pressed;  // went down or repeated in this frame; contains a key once for each time
  std::string typed;           // text entered in this frame
  std::string composing;       // text that an input method hasn't committed yet, e.g. "ni hao"
  // Screen area of the selected input field, where the input method shows its suggestions. Empty: the input method is
  // off, because no field or a password field is selected.
  Rect writing;
  bool forgetsComposing = false;    // true: the input method must forget the text that it is composing
  std::optional<int> actingFinger;  // see ActingFinger

  // True if a key, a mouse button or a finger went down in this frame, or if a held key repeats.
  bool anyPressed() const;

  // The finger that acts; if none acts, the first finger on the screen. Null: it isn't on the screen.
  const Touch* finger() const;
  // The position of this finger; without a finger, that of the mouse.
  vec2 pointer() const { return finger() ? finger()->position : mouse; }
  // Whether this finger, or without a finger the left mouse button, is still down.
  bool isPointerDown() const { return finger() ? finger()->phase != Touch::Phase::Ended : mouseHeld[0]; }
  // Clears what is valid for one frame only, such as lifted fingers, pressed keys and typed text.
  void endFrame();
};

// While it exists, Input::pointer() follows this finger. So the handlers of a finger's events aren't confused by
// another finger that rests on the screen.
class ActingFinger {
public:
  explicit ActingFinger(std::optional<int> finger);
  ~ActingFinger();
  ActingFinger(const ActingFinger&) = delete;

private:
  std::optional<int> before_;
};

}  // namespace Ostra
