#pragma once

#include "ui/BaseWidget.h"

namespace Ostra {

// What the player opened last over the scene; none when he sees that.
Ref<KvLib::BaseWidget> frontWindow();

// What keys do with it: only what a finger could do, too. False when there is
// nothing for them.
bool closeFrontWindow();
bool confirmFrontWindow();  // by its "Button_OK"

}  // namespace Ostra
