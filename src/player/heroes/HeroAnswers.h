#pragma once

namespace Ostra {

// At start-up: what the player's records ask of his heroes, soldiers and feats is answered from then on.
void answerForHeroes();

}  // namespace Ostra
