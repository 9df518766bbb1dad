#pragma once

namespace Ostra {

// Lets the city open destinations through GotoManager, and starts the first battle of new players.
void startGuideServices();

}  // namespace Ostra
