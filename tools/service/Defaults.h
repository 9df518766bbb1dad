#pragma once

#include "GameTables.h"
#include "KeptCity.h"

// What the login tells of things besides what is known of them: new ones get it, and those that were kept before there
// was such a thing.
namespace Ostra {

void complete(JsonObject& thing);
void completeHero(const GameTables& tables, JsonObject& hero);
JsonObject& armourIn(KeptCity& city);

}  // namespace Ostra
