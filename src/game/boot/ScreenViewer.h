#pragma once

#include <string>
#include <vector>

namespace Ostra {

// Loads the tables and opens one screen, so that a developer can look at it. Each parameter is JSON; a text that isn't
// valid JSON is passed as it is. If the first parameter is a JSON object, it sets the fields of the screen's parameter
// struct, such as Dialog_NoticeParam. Without parameters, the screen shows the player's data or sample texts. If the
// screen doesn't exist, logs an error.
void viewScreen(const std::string& id, const std::vector<std::string>& parameters);

// Like viewScreen, but logs in to the game server first. The player "viewer" is created if it doesn't exist. A few
// screens need the city. For them, the first call only enters the city: call it again when the city is loaded.
void viewScreenInGame(const std::string& id, const std::vector<std::string>& parameters);

}  // namespace Ostra
