#pragma once

#include "values/Callback.h"

namespace Ostra {

// For questions in the middle of a fight, which stands still until the player has answered:
//
//   screens().Confirm(title, text, pauseBattleUntilAnswered([](bool yes) { ... }));
Callback<bool> pauseBattleUntilAnswered(Callback<bool> answer);

}  // namespace Ostra
