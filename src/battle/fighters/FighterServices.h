#pragma once

namespace Ostra {

// Registers the functions that the city and the skills call on fighters.
void startFighterServices();

}  // namespace Ostra
