#pragma once

#include <cstdint>
#include <string_view>

#include "tables/ExcelData.h"
#include "tables/globalsTableItem.h"

// Constants from the table `globals`. If a constant is missing, that is reported, and the result is 0, an empty text or
// false.
namespace Ostra::Globals {

inline int32_t number(std::string_view name) {
  const globalsTableItem* const row = ExcelData::GetglobalsTableItem(name);
  return row ? row->NumberValue : 0;
}
inline float fraction(std::string_view name) {
  const globalsTableItem* const row = ExcelData::GetglobalsTableItem(name);
  return row ? row->DoubleValue : 0;
}
inline std::string_view text(std::string_view name) {
  const globalsTableItem* const row = ExcelData::GetglobalsTableItem(name);
  return row ? row->TextValue.view() : std::string_view();
}
inline bool isOn(std::string_view name) {
  const globalsTableItem* const row = ExcelData::GetglobalsTableItem(name);
  return row && row->BooleanValue;
}

}  // namespace Ostra::Globals
