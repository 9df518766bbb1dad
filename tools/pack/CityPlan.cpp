#include "CityPlan.h"

#include <charconv>
#include <map>
#include <sstream>

#include "rules/Requirements.h"
#include "tables/buildingsTableItem.h"
#include "tables/townhall_levelsTableItem.h"
#include "values/Error.h"
#include "world/Files.h"

using Ostra::Error;

namespace {

constexpr std::string_view kHero = "Hero";

// A range of cells or levels, such as "12-19" or "12". A range of levels can lack one of its limits: "3-" or "-4".
struct NumberRange {
  int32_t first, last;
};
NumberRange rangeOf(std::string_view text, NumberRange open) {
  const auto number = [&](std::string_view digits, int32_t otherwise) {
    int32_t value = otherwise;
    const auto [end, fault] = std::from_chars(digits.data(), digits.data() + digits.size(), value);
    if (!digits.empty() && (fault != std::errc() || end != digits.data() + digits.size()))
      throw Error("'{}' isn't a number or a range", text);
    return value;
  };
  const size_t dash = text.find('-');
  const int32_t first = number(text.substr(0, dash), open.first);
  return {first, dash == text.npos ? first : number(text.substr(dash + 1), open.last)};
}

// Returns a building's row with the highest level that this town hall allows. If the town hall doesn't allow the
// building yet, returns the row of its first level. null: the code name doesn't belong to a building.
const Ostra::buildingsTableItem* bestFor(std::string_view codename, int32_t hall, const Ostra::TableProvider& tables) {
  const Ostra::buildingsTableItem* best = nullptr;
  for (const auto& row : tables.get<Ostra::buildingsTableItem>()) {
    if (row.BuildingCodenameClient != codename) continue;
    const bool isAllowed = codename == "TownHall" ? row.Level <= hall : row.TownHallLevel <= hall;
    if (!best || (isAllowed && row.Level > best->Level)) best = &row;
  }
  return best;
}

}  // namespace

CityPlan::CityPlan(const std::filesystem::path& file) {
  std::istringstream text(Ostra::readFile(file).value_or(""));
  int number = 0;
  for (std::string line; std::getline(text, line);) {
    ++number;
    std::istringstream words(line.substr(0, line.find('#')));
    std::string what, x, y, levels;
    if (!(words >> what)) continue;
    if (what == "map") {
      words >> map >> grid;
      continue;
    }
    try {
      if (!(words >> x >> y)) throw Error("'{}' needs two coordinates", what);
      words >> levels;
      constexpr NumberRange kAlways{1, 99};
      const NumberRange rows = rangeOf(x, {}), columns = rangeOf(y, {}),
                        at = levels.empty() ? kAlways : rangeOf(levels, kAlways);
      for (int32_t row = rows.first; row <= rows.last; ++row)
        for (int32_t column = columns.first; column <= columns.last; ++column)
          places_.push_back({what, row, column, at.first, at.last, number});
    } catch (const std::exception& error) {
      throw Error("{}:{}: {}", file.string(), number, error.what());
    }
  }
}

CityPlan::City CityPlan::at(int32_t hall, const Ostra::TableProvider& tables) const {
  const auto* const limits = tables.get<Ostra::townhall_levelsTableItem>().find(std::to_string(hall));
  City city;
  // Number of buildings so far, by the column NumType. Buildings over the limit count, too.
  std::map<std::string_view, int32_t> standing;
  for (const PlannedObject& place : places_) {
    if (hall < place.from || hall > place.to) continue;
    if (place.what == kHero) {
      city.heroes.push_back({place.what, 1, place.x, place.y});
      continue;
    }
    const Ostra::buildingsTableItem* const kind = bestFor(place.what, hall, tables);  // null: a decoration
    if (kind && !kind->NumType.empty() &&
        ++standing[kind->NumType] > Ostra::rules::mostBuildings(limits, kind->NumType))
      continue;
    city.things.push_back({place.what, kind ? kind->Level : 1, place.x, place.y});
  }
  return city;
}

CityPlan::City CityPlan::stage(int32_t level) const {
  City city;
  for (const PlannedObject& place : places_)
    if (level >= place.from && level <= place.to)
      (place.what == kHero ? city.heroes : city.things).push_back({place.what, level, place.x, place.y, place.line});
  return city;
}
