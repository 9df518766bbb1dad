#pragma once

#include <string_view>

namespace Ostra {

// Returns the function of the game to which a message belongs: a row of the table Function_unlock. City::answer refuses
// the message until the player has unlocked the function. Empty: the message belongs to none, or that depends on its
// parameters. Its handler then calls City::requireFunction.
std::string_view functionOf(std::string_view message);

}  // namespace Ostra
