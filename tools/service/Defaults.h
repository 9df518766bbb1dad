#pragma once

#include "GameTables.h"
#include "KeptCity.h"

// Default members of buildings, heroes and armour: for new things, and for things that were saved before a member
// existed.
namespace Ostra {

void complete(JsonObject& thing);
void completeHero(const GameTables& tables, JsonObject& hero);
JsonObject& armourIn(KeptCity& city);

}  // namespace Ostra
