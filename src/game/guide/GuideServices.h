#pragma once

namespace Ostra {

// How players are led: ways to screens and buildings, the first battle, and what waits for those who do nothing.
void startGuideServices();

}  // namespace Ostra
