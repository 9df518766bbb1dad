#pragma once

#include <initializer_list>
#include <string_view>

#include "Cities.h"

namespace Ostra {

// What is asked by a plain web address. Nobody has to say who he is, so they tell what everybody may know. Each file of
// web/ ends with a table of its functions, by the last word of their address.
struct WebCall {
  Cities& cities;
  const JsonObject& request;
  WallTime now;

  std::string text(std::string_view parameter) const {  // empty: there is none
    const Json* const value = request.if_contains(parameter);
    return value ? jsonText(*value) : "";
  }
  int64_t player() const { return PlayerId::read(text("param0")); }
  // What `work` finds in his city. It changes nothing there.
  template <class Work>
  Json inCity(const Work& work) const {
    KeptCity kept = cities.neighbour(player());
    const City::Request nothing{.time = now};
    City city(cities, cities.tables(), kept, nothing, player());
    return work(city);
  }
};

class WebHandlers {
public:
  struct Row {
    std::string_view name;
    Json (*answer)(const WebCall& call);
  };
  WebHandlers(std::initializer_list<Row> rows);

  static const Row* find(std::string_view path);  // none: nobody answers it
};

}  // namespace Ostra
