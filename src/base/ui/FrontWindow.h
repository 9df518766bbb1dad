#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// Returns the window that the player opened last. Null if the scene is in front.
Ref<KvLib::BaseWidget> frontWindow();

// These functions let a key do the same as a tap on a button of the front window or on the mask behind it. They return
// false if there was nothing to tap.
bool closeFrontWindow();
// Presses the button that closes this screen. For screens that frontWindow() ignores, because they belong to the scene.
bool leaveView(const std::string& uiID);
bool confirmFrontWindow();  // presses the "Button_OK" of the front window

}  // namespace Ostra
