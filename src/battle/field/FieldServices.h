#pragma once

namespace Ostra {

void startFieldServices();  // registers the functions that the city calls on a battle

}  // namespace Ostra
