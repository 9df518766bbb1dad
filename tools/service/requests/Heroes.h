#pragma once

#include "../City.h"
#include "rules/Heroes.h"

namespace Ostra {

rules::HeroProgress stateOf(const City& city, const JsonObject& hero);
// Gives mastery experience to all heroes in the attack lineup.
void addFightExperience(City& city, int32_t experience);

}  // namespace Ostra
