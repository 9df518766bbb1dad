#pragma once

namespace Ostra {

// Registers the functions with which the city controls a battle, for example to add its buildings.
void startFieldServices();

}  // namespace Ostra
