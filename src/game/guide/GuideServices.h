#pragma once

namespace Ostra {

// Lets the city open destinations through GotoManager, and lets the login start the first battle of new players.
void startGuideServices();

}  // namespace Ostra
