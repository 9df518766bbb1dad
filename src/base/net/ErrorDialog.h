#pragma once

#include <string>

namespace Ostra {

// Reports that a request to the game server or a web service has failed. Closing the dialog logs out and returns to the
// login scene.
void showErrorDialog(std::string title, std::string content, std::string button = {});

}  // namespace Ostra
