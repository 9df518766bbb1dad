#pragma once

namespace Ostra {

// What keys do with the window that lies over all others: only what a finger could do, too. False when there is
// nothing for them.
bool closeFrontWindow();
bool confirmFrontWindow();  // by its "Button_OK"

}  // namespace Ostra
