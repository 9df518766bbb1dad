#pragma once

#include <initializer_list>
#include <string_view>

#include "Cities.h"

namespace Ostra {

// A request to a plain web address. It needs no login, so the answer contains no private data. Each file in web/ ends
// with a table of its functions, by the last part of their addresses.
struct WebRequest {
  Cities& cities;
  const JsonObject& fields;
  WallTime now;

  std::string text(std::string_view parameter) const {  // returns a parameter of the request; empty: it is missing
    const Json* const value = fields.if_contains(parameter);
    return value ? jsonText(*value) : "";
  }
  int64_t player() const { return PlayerId::read(text("param0")); }
  // Returns the result of `work` for the player's city. Changes to the city are discarded.
  template <class Work>
  Json inCity(const Work& work) const {
    StoredCity stored = cities.cityOf(player());
    const City::Request nothing{.time = now};
    City city(cities, cities.tables(), stored, nothing, player());
    return work(city);
  }
};

class WebHandlers {
public:
  struct Handler {
    std::string_view name;
    Json (*answer)(const WebRequest& request);
  };
  WebHandlers(std::initializer_list<Handler> rows);

  static const Handler* find(std::string_view path);  // null: there is no handler
};

}  // namespace Ostra
