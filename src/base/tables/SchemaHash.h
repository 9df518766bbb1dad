#pragma once

#include <cstddef>

namespace Ostra {

// Returns the hash of content/tables/schema.txt from which the row classes of this program were made: see
// tools/tables/Schema.h.
size_t schemaHash();

}  // namespace Ostra
