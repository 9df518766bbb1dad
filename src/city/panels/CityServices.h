#pragma once

namespace Ostra {

// Registers the functions that other libraries call on the city, and starts listening for announcements.
void startCityServices();

}  // namespace Ostra
