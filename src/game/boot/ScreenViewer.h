#pragma once

#include <string>
#include <vector>

namespace Ostra {

// Opens one screen, to look at it: the tables are loaded. Parameters are JSON, or else texts; an object fills the record
// that the screen wants. Without any, a player sees it with something of his own, as the game opens it, and else the
// record is made up. Throws when there is no such screen.
void viewScreen(const std::string& id, const std::vector<std::string>& parameters);

// The same as a player of the game server, with a city of his own.
void viewScreenInGame(const std::string& id, const std::vector<std::string>& parameters);

}  // namespace Ostra
