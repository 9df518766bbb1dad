#pragma once

namespace Ostra {

void startFighterServices();  // answers what the city and the skills ask of those who fight

}  // namespace Ostra
