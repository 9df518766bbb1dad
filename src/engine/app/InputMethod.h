#pragma once

union SDL_Event;

namespace Ostra {

// SDL calls this for each event. Under X11, it does so for each key before it asks the input method, with which players
// write Chinese. Returns 0 to drop the event.
int filterKeysForInputMethod(void*, SDL_Event* event);

}  // namespace Ostra
