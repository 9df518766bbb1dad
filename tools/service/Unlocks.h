#pragma once

#include <string_view>

namespace Ostra {

// Returns the id of the row in the table Function_unlock to which a message belongs. City::answer refuses the message
// until the player has unlocked this function of the game. Returns an empty text if the message belongs to no such
// row, or if the row depends on the message's parameters. In the second case the message's handler calls
// City::requireFunction.
std::string_view functionOf(std::string_view message);

}  // namespace Ostra
