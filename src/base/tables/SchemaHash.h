#pragma once

#include <cstddef>

namespace Ostra {

// Returns the hash of the schema file, content/tables/schema.txt, from which this program's row classes were generated.
// See tools/tables/Schema.h.
size_t schemaHash();

}  // namespace Ostra
