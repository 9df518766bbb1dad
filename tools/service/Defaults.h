#pragma once

#include "GameTables.h"
#include "StoredCity.h"

// Default members of buildings and heroes. They are added to new objects, and to objects that an older version
// has stored without them.
namespace Ostra {

void complete(JsonObject& thing);  // adds missing members to a building or decoration
void completeHero(const GameTables& tables, JsonObject& hero);
// Adds missing members to all of these objects, and the members that `newCity` has and `city` lacks. Sets aside what
// the tables don't have: see RemovedRows.h.
void completeCity(const GameTables& tables, const Json& newCity, StoredCity& city);

}  // namespace Ostra
