#pragma once

namespace Ostra {

void startHudServices();  // shows battles, and lets the player lead them

}  // namespace Ostra
