#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// Returns the window in front of all others. Null if the scene is in front.
Ref<KvLib::BaseWidget> frontWindow();

// These functions are for keys. Each does the same as a tap on a button of the front window, or on the mask behind the
// window. They return false if there was nothing to tap.
bool closeFrontWindow();
// Closes a screen by pressing its button. Use it for screens that frontWindow() ignores, because they belong to the
// scene.
bool leaveView(const std::string& uiID);
bool confirmFrontWindow();  // presses the "Button_OK" of the front window

}  // namespace Ostra
