#pragma once

#include <string>

namespace Ostra {

// Reports a failure of the connection or a web service. The dialog's only button logs out and returns to the login
// scene.
void showErrorDialog(std::string title, std::string content, std::string button = {});

}  // namespace Ostra
