#pragma once

#include <cstdint>
#include <initializer_list>
#include <string_view>

#include "tables/TableText.h"

namespace Ostra {

// The base of all row classes. Each has one field a column, GetValue for columns by name, and for each numbered family
// of columns their count and a getter by index.
struct TableItemBase {
protected:
  // The place of a member in its family. One that doesn't exist is reported and gives the first.
  static size_t familyIndex(int32_t index, size_t count, const char* family);
};

}  // namespace Ostra
