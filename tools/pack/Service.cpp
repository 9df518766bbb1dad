#include <initializer_list>

#include "Packing.h"
#include "TsvTable.h"
#include "values/Error.h"
#include "values/Json.h"

namespace {

const Ostra::JsonArray& listIn(const Ostra::Json& object, const char* name) {
  const Ostra::Json* const list = Ostra::member(object, name);
  if (!list || !list->is_array()) throw Ostra::Error("the list '{}' is missing", name);
  return list->get_array();
}

// Checks the ids in the city of a new player.
void checkNewCity(Packing& packing, const Ostra::Json& city, const std::string& file) {
  const auto needs = [&](const Ostra::Json& id, std::initializer_list<const char*> tables, const char* level = "") {
    const std::string row = Ostra::jsonText(id) + level;
    if (std::ranges::none_of(tables, [&](const char* table) { return packing.tables.at(table)->row(row); }))
      packing.fault(fmt::format("{}: {} has no row '{}'", file, fmt::join(tables, " or "), row));
  };
  for (const Ostra::Json& token : listIn(city, "tokens")) needs(token.at("type"), {"token"});
  for (const Ostra::Json& item : listIn(city.at("item"), "goods")) needs(item.at("type"), {"Item"});
  for (const Ostra::Json& thing : listIn(city, "instances")) {
    needs(thing.at("codename"), {"buildings", "obstacles", "decorates"}, "1");
    if (Ostra::member(thing, "heros"))
      for (const Ostra::Json& hero : listIn(thing, "heros")) needs(hero.at("codeName"), {"hero"});
  }
}

}  // namespace

// The service reads some of these files only when a player logs in. With a fault, all players would be locked out.
void checkService(Packing& packing) {
  const std::filesystem::path newCity = "service/cities/new.json";
  for (const auto& entry : std::filesystem::recursive_directory_iterator(packing.content / "service")) {
    const std::filesystem::path file = entry.path().lexically_relative(packing.content);
    if (file.extension() != ".json") continue;
    try {
      const Ostra::Json data = Ostra::parseJson(packing.read(file), file.filename().string());
      if (file == newCity && packing.faults.empty()) checkNewCity(packing, data, file.string());
    } catch (const std::exception& error) {
      packing.fault(fmt::format("{}: {}", file.string(), error.what()));
    }
  }
}
