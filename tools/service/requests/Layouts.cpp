#include <algorithm>
#include <set>

#include "../Handlers.h"
#include "../RequestParser.h"
#include "Buildings.h"
#include "Lineups.h"
#include "net/messages/City.h"

// Saved layouts: other positions for the buildings.
namespace Ostra {

namespace {

// Reads a text such as "id,x,y-id,x,y".
JsonArray placesIn(std::string_view rest) {
  JsonArray places;
  while (!rest.empty()) {
    // Ids and positions may be negative, so a "-" at the start or after a comma isn't a separator.
    size_t end = 1;
    while (end < rest.size() && (rest[end] != '-' || rest[end - 1] == ',')) ++end;
    const std::string_view entry = rest.substr(0, end);
    rest.remove_prefix(std::min(end + 1, rest.size()));
    const size_t first = entry.find(','), last = entry.rfind(',');
    if (first == last) throw Refusal("The place '{}' must have the form id,x,y", entry);
    const auto id = readNumber<int64_t>(entry.substr(0, first), "The id of a building");
    const auto x = readNumber<int32_t>(entry.substr(first + 1, last - first - 1), "The position of a building");
    const auto y = readNumber<int32_t>(entry.substr(last + 1), "The position of a building");
    // Negative ids are altars. They aren't stored, because each stands at the place of its hero.
    if (id >= 0) places.push_back({{key::kId, id}, {key::kX, x}, {key::kY, y}});
  }
  return places;
}

void saveLayout(City& city, const C2S_Save_Building_LineUp& asked) {
  constexpr std::string_view kSlots[] = {"0", "1", "2"};
  if (std::ranges::find(kSlots, asked.slot) == std::end(kSlots))
    throw Refusal("There is no slot {} for a layout", asked.slot);
  JsonArray places = placesIn(asked.buildings);
  std::set<int64_t> placed;
  for (const Json& place : places) {
    const auto id = idOf(place);
    if (!canBeMoved(city, city.thing(id))) throw Refusal("The building {} can't be moved", id);
    if (!placed.insert(id).second) throw Refusal("The building {} is in the layout twice", id);
  }
  groupIn(city.stored, field::kLayouts)[asked.slot] = std::move(places);
}

// Returns the current positions of the buildings. They aren't stored as a layout until the player changes to another
// layout.
JsonArray currentLayout(City& city) {
  JsonArray places;
  for (const Json& each : city.things()) {
    const JsonObject& thing = each.as_object();
    if (!canBeMoved(city, thing)) continue;
    const Json& at = thing.at(key::kPosition);
    places.push_back({{key::kId, thing.at(key::kId)}, {key::kX, at.at(key::kX)}, {key::kY, at.at(key::kY)}});
  }
  return places;
}

// Puts the defenders at their positions in the layout. The request has these positions in `heroes`, because only the
// client stores them; "-1": the layout has no defenders. The caller has already removed all defenders.
void moveDefenders(City& city, const std::string& heroes) {
  if (heroes == "-1") return;
  for (const Json& place : placesIn(heroes)) {
    const JsonObject& at = place.as_object();
    const int64_t id = idOf(at);
    const GameData::Pos pos{number(at, key::kX), number(at, key::kY)};
    city.hero(id);
    requirePosition(city, kDefenders, pos, 0);
    changeLineup(city, kDefenders, [&](rules::Lineup& defenders) {
      if (!rules::addTo(defenders, {.heroId = id, .pos = pos}))
        throw Refusal("The layout has the hero {} twice, or another hero at its position", id);
    });
  }
}

// Removes all old positions before it sets new ones, because buildings may swap their positions. Skips buildings that
// don't exist any more.
void applyPositions(City& city, const JsonArray& places) {
  std::vector<std::pair<JsonObject*, const Json*>> moved;
  for (const Json& place : places)
    for (Json& each : city.things())
      if (each.at(key::kId) == place.at(key::kId) && canBeMoved(city, each.as_object()))
        moved.emplace_back(&each.as_object(), &place);
  for (const auto& [building, to] : moved) building->erase(key::kPosition);
  for (const auto& [building, to] : moved)
    place(city, *building, to->at(key::kX).to_number<int32_t>(), to->at(key::kY).to_number<int32_t>());
}

Json changeLayout(City& city, const C2S_Change_Building_LineUp& asked) {
  constexpr int32_t kMisfit = 500;
  JsonObject& layouts = groupIn(city.stored, field::kLayouts);
  Json& inUse = groupIn(city.stored, field::kTexts)[key::kUsedLayout];
  const bool isInUse = jsonText(inUse) == asked.slot;
  const JsonArray before = city.things(), standing = currentLayout(city);
  const Json defenders = city.stored[field::kDefenders];
  if (isInUse && !layouts.contains(asked.slot)) layouts[asked.slot] = standing;
  try {
    if (!layouts.contains(asked.slot)) throw Refusal("There is no layout {}", asked.slot);
    changeLineup(city, kDefenders, [](rules::Lineup& all) { all.clear(); });
    applyPositions(city, layouts.at(asked.slot).as_array());
    moveDefenders(city, asked.heroes);
  } catch (const Refusal&) {  // for example, a new building is in the way: the client shows a message
    city.things() = before;
    city.stored[field::kDefenders] = defenders;
    if (isInUse) layouts.erase(asked.slot);  // otherwise the next use would undo later moves in the city
    return {{"code", kMisfit}};
  }
  if (!isInUse) layouts[jsonText(inUse)] = standing;
  layouts.erase(asked.slot);
  inUse = asked.slot;
  return {{"code", ChangeLayoutResult::kDone}};
}

const Handlers kLayouts = {saveLayout, changeLayout};

}  // namespace
}  // namespace Ostra
