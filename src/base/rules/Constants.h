#pragma once

#include "tables/Table.h"
#include "tables/globalsTableItem.h"
#include "values/Error.h"

namespace Ostra::rules {

// Returns a row of the table globals. Throws if it is missing.
inline const globalsTableItem& constant(const Table<globalsTableItem>& globals, std::string_view name) {
  const globalsTableItem* const row = globals.find(name);
  if (!row) throw Error("The table globals has no row '{}'", name);
  return *row;
}

}  // namespace Ostra::rules
