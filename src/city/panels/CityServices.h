#pragma once

namespace Ostra {

// What of this library starts with the client.
void startCityServices();

}  // namespace Ostra
