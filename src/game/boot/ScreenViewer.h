#pragma once

#include <string>
#include <vector>

namespace Ostra {

// Loads the tables and opens one screen, for developers who want to look at it. Each parameter is JSON or else plain
// text. If the first one is a JSON object, it fills the record that the screen expects. Without parameters, a player
// who is logged in sees the screen with their own data; otherwise the record gets sample texts. Throws if the screen
// doesn't exist.
void viewScreen(const std::string& id, const std::vector<std::string>& parameters);

// Like viewScreen, but logs in to the game server first, as a player with a city.
void viewScreenInGame(const std::string& id, const std::vector<std::string>& parameters);

}  // namespace Ostra
