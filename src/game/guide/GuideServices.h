#pragma once

namespace Ostra {

// Connects the guide with the city and the battles: GotoManager, and the first battle of a new player.
void startGuideServices();

}  // namespace Ostra
