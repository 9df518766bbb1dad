#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// Returns the window that the player opened last. Null if the scene is in front.
Ref<KvLib::BaseWidget> frontWindow();

// Handle a key press for the front window. They do the same as a tap on a button or on the mask. They return false if
// there was nothing to tap.
bool closeFrontWindow();
bool leaveView(const std::string& uiID);  // for screens that belong to the scene: presses the button that leaves them
bool confirmFrontWindow();                // presses its "Button_OK"

}  // namespace Ostra
