#pragma once

#include <string_view>

namespace Ostra {

// Returns the function of the game to which all requests with this message belong: a row of the table Function_unlock.
// City::answer refuses them until the player has come far enough for it. Empty: they belong to none, or it depends on
// their parameters. Their handlers then call City::requireFunction.
std::string_view functionOf(std::string_view message);

}  // namespace Ostra
