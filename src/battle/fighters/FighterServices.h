#pragma once

namespace Ostra {

// Registers the functions with which the city, the skills and the recorder use fighters.
void startFighterServices();

}  // namespace Ostra
