#pragma once

#include <string_view>

namespace Ostra {

// Returns the function of the game to which a message belongs: a row of the table Function_unlock. City::answer refuses
// the message until the player has unlocked this function. Returns an empty text if the message belongs to no function,
// or if the function depends on the message's parameters. In the second case the message's handler calls
// City::requireFunction.
std::string_view functionOf(std::string_view message);

}  // namespace Ostra
