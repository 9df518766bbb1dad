#pragma once

#include <string>
#include <vector>

namespace Ostra {

// Opens one screen, to look at it: the tables are loaded, and a record that the screen wants is made up. Parameters are
// JSON, or else texts; an object fills the record. Throws when there is no such screen.
void viewScreen(const std::string& id, const std::vector<std::string>& parameters);

// The same as a player of the game server, with a city of his own.
void viewScreenInGame(const std::string& id, const std::vector<std::string>& parameters);

}  // namespace Ostra
