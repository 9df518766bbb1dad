#pragma once

#include "values/Callback.h"

namespace Ostra {

// Pauses the battle, if there is one, until the player has answered a question:
//
//   screens().Confirm(title, text, pauseBattleUntilAnswered([](bool yes) { ... }));
Callback<bool> pauseBattleUntilAnswered(Callback<bool> answer);

}  // namespace Ostra
