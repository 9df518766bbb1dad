#include "app/InputMethod.h"

#include <SDL.h>
#include <SDL_syswm.h>

#include "app/Input.h"
#include "world/Global.h"

namespace Ostra {

int filterKeysForInputMethod(void*, SDL_Event* event) {
  if (event->type != SDL_SYSWMEVENT) return 1;
  const SDL_SysWMmsg& message = *event->syswm.msg;
  const int type = message.subsystem == SDL_SYSWM_X11 ? message.msg.x11.event.type : 0;
  if (type != KeyPress && type != KeyRelease) return 0;

  const unsigned held = message.msg.x11.event.xkey.state;

  // SDL 2.26 misses the release of Ctrl if the input method uses it. Then all later keys would count as typed with
  // Ctrl.
  if (!(held & ControlMask) && (SDL_GetModState() & KMOD_CTRL)) SDL_ResetKeyboard();

  // SDL 2 can't turn the input method off for a password. But input methods ignore keys that are typed with Alt and
  // Super together. With Super alone, ibus would take the period, which opens its list of emoji.
  const bool isOff = service<Input>().writing == Rect();
  const int alt = isOff || (held & Mod1Mask) ? KMOD_LALT : 0;
  const int super = isOff || (held & Mod4Mask) ? KMOD_LGUI : 0;
  SDL_SetModState(static_cast<SDL_Keymod>((SDL_GetModState() & ~(KMOD_LALT | KMOD_LGUI)) | alt | super));
  return 0;
}

}  // namespace Ostra
