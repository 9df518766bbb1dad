#pragma once

#include <string>

namespace Ostra {

// The connection or a web service failed: the dialog's one way out logs out and leads back to the login scene.
void showErrorDialog(std::string title, std::string content, std::string button = {});

}  // namespace Ostra
