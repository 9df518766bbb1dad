#pragma once

#include "tables/Table.h"
#include "tables/globalsTableItem.h"
#include "values/Error.h"

namespace Ostra::rules {

// A row of the table globals that a rule can't do without.
inline const globalsTableItem& constant(const Table<globalsTableItem>& globals, std::string_view name) {
  const globalsTableItem* const row = globals.find(name);
  if (!row) throw Error("The table globals has no {}", name);
  return *row;
}

}  // namespace Ostra::rules
