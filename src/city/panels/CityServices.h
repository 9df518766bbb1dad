#pragma once

namespace Ostra {

// Registers the functions of the city that other libraries call, and starts listening for announcements of the server.
void startCityServices();

}  // namespace Ostra
