#pragma once

#include <optional>
#include <string>

#include "reflection/Type.h"
#include "resources/Resources.h"
#include "world/Log.h"

namespace Ostra {

// Reads a record from the built-in resource NAME.json. Returns none if it is missing or empty. A damaged file is logged
// and counts as missing.
template <class T>
std::optional<T> readTextResource(const std::string& name) {
  const std::string file = name + ".json";
  const auto text = service<Resources>().read(file);
  if (!text || text->empty()) return std::nullopt;
  try {
    std::optional<T> record(std::in_place);
    ReadContext reading(file);
    TypeConverter<T>::read(parseJson(*text, file), *record, reading);
    return record;
  } catch (const std::exception& error) {
    Log::errorOnce("{}", error.what());
    return std::nullopt;
  }
}

}  // namespace Ostra
