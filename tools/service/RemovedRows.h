#pragma once

#include "GameTables.h"
#include "StoredCity.h"

namespace Ostra {

// An update of the content may remove or rename rows of the tables, and players may own what these rows describe. Moves
// such records from the city to ServerOnlyPlayerData::withoutRow, so that neither the client nor the rest of the
// service has to expect them. If a row returns, so do its records. If only the highest levels of a building, a soldier
// or a tactic are removed, it falls to the highest level that is left, until they return.
void setAsideRecordsWithoutRow(const GameTables& tables, StoredCity& city);

}  // namespace Ostra
