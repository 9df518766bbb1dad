#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// What the player opened last over the scene; none when he sees that.
Ref<KvLib::BaseWidget> frontWindow();

// What keys do with it: only what a finger could do, too. False when there is
// nothing for them.
bool closeFrontWindow();
bool leaveView(const std::string& uiID);  // what belongs to the scene: by the button that leads back from there
bool confirmFrontWindow();                // by its "Button_OK"

}  // namespace Ostra
