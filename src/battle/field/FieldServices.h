#pragma once

namespace Ostra {

void startFieldServices();  // answers what the city asks of a battle

}  // namespace Ostra
