#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// Returns the window that the player opened last. Null if the scene is in front.
Ref<KvLib::BaseWidget> frontWindow();

// Key presses for the front window. They only do what a touch could do. They return false if there was nothing to do.
bool closeFrontWindow();
bool leaveView(const std::string& uiID);  // for screens that belong to the scene: presses the button that leaves them
bool confirmFrontWindow();                // presses its "Button_OK"

}  // namespace Ostra
