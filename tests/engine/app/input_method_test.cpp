#include "app/InputMethod.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include "WorldTest.h"
#include "app/Input.h"

namespace Ostra {
namespace {

class InputMethodTest : public WorldTest {
protected:
  // Handles the press of a key while the player holds the modifier keys `held`. Returns the modifier keys of which SDL
  // tells the input method.
  static int press(unsigned held) {
    SDL_SysWMmsg message{};
    message.subsystem = SDL_SYSWM_X11;
    message.msg.x11.event.type = KeyPress;
    message.msg.x11.event.xkey.state = held;
    SDL_Event event{};
    event.type = SDL_SYSWMEVENT;
    event.syswm.msg = &message;
    filterKeysForInputMethod(nullptr, &event);
    return SDL_GetModState();
  }
};

// Input methods ignore keys that are typed with Alt and Super together.
TEST_F(InputMethodTest, InputMethodIgnoresOnlyTheKeysOfPasswords) {
  constexpr Rect kVisibleField{10, 10, 100, 20}, kPassword;
  const struct {
    Rect writing;
    unsigned held;
    int expected;
  } cases[] = {
      {kVisibleField, 0, KMOD_NONE},
      {kPassword, 0, KMOD_LALT | KMOD_LGUI},
      {kVisibleField, 0, KMOD_NONE},
      {kVisibleField, Mod1Mask, KMOD_LALT},
      {kVisibleField, Mod4Mask, KMOD_LGUI},
      {kPassword, Mod1Mask, KMOD_LALT | KMOD_LGUI},
      {kVisibleField, 0, KMOD_NONE},
  };
  for (const auto& [writing, held, expected] : cases) {
    service<Input>().writing = writing;
    EXPECT_EQ(press(held), expected);
  }
}

}  // namespace
}  // namespace Ostra
