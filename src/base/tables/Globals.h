#pragma once

#include <cstdint>
#include <string_view>

#include "tables/ExcelData.h"
#include "tables/globalsTableItem.h"

// The constants of the table `globals` by name. One that is missing is reported and counts as 0.
namespace Ostra::Globals {

inline int32_t number(std::string_view name) {
  const globalsTableItem* const row = ExcelData::GetglobalsTableItem(name);
  return row ? row->NumberValue : 0;
}
inline float fraction(std::string_view name) {
  const globalsTableItem* const row = ExcelData::GetglobalsTableItem(name);
  return row ? row->DoubleValue : 0;
}

}  // namespace Ostra::Globals
