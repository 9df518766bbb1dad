#pragma once

#include "../City.h"
#include "rules/Heroes.h"

namespace Ostra {

rules::HeroProgress stateOf(const City& city, const JsonObject& hero);
// Gives mastery experience to the heroes in the attack lineup, unless their level is too low for masteries.
void addFightExperience(City& city, int32_t experience);

}  // namespace Ostra
