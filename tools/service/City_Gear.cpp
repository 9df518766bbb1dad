#include <algorithm>

#include "City.h"
#include "tables/EquipmentTableItem.h"
#include "tables/Equipment_specialityTableItem.h"
#include "tables/Unit_specialityTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra {

namespace {

constexpr const char *kSoldiers = "supportUnitIds", *kGear = "equipmentIds";  // of a hero, by place; 0: nothing there

JsonObject& withId(JsonArray& things, int64_t id, const char* what) {
  for (Json& each : things)
    if (each.at("instanceId") == id) return each.as_object();
  throw Refusal("The player has no {} {}", what, id);
}

Json& placeIn(JsonObject& hero, const char* slots, int32_t slot) {
  JsonArray& all = hero[slots].as_array();
  if (slot < 0 || slot >= static_cast<int32_t>(all.size())) throw Refusal("A hero has no place {}", slot);
  return all[static_cast<size_t>(slot)];
}

void leavePlace(JsonObject& hero, const char* slots, int64_t id) {
  JsonArray& all = hero[slots].as_array();
  const auto place = std::ranges::find(all, Json(id));
  if (id == 0 || place == all.end()) throw Refusal("{} isn't with that hero", id);
  *place = 0;
}

// By their weights.
template <class Specialities>
std::string_view anySpeciality(const Specialities& all, Random& chance) {
  int32_t sum = 0;
  for (int32_t i = 0; i < all.Num; ++i) sum += all.GetEffectWeightByIndex(i);
  int32_t drawn = chance.whole(0, sum), i = 0;
  while (drawn >= all.GetEffectWeightByIndex(i)) drawn -= all.GetEffectWeightByIndex(i++);
  return all.GetEffectByIndex(i).view();
}

JsonObject* specialityIn(JsonObject& piece, int32_t id) {
  for (Json& each : listIn(piece, "speciality"))
    if (each.at("id") == id) return &each.as_object();
  return nullptr;
}

}  // namespace

JsonObject& City::soldier(int64_t id) { return withId(listIn(city_, "units"), id, "soldier"); }
JsonObject& City::equipment(int64_t id) { return withId(listIn(city_, "equipments"), id, "piece of equipment"); }

// Whoever leads or wears it now lets it go.
void City::freeFromHeroes(const char* slots, int64_t id) {
  for (Json& hero : listIn(building("TrainHero"), "heros"))
    for (Json& place : listIn(hero.as_object(), slots))
      if (place == id) place = 0;
}

// ---- Soldiers

void City::lead(const C2S_Hanger_Update_Unit& asked) {
  JsonObject& leader = hero(asked.heroId);
  const JsonObject& led = soldier(asked.soldierId);
  const unitTableItem* const kind = gearGrowth().soldierAt(jsonText(led.at("codeName")), levelOf(led));
  if (!kind || kind->RequireHeroLevel > levelOf(leader))
    throw Refusal("The soldier {} doesn't follow the hero {}", asked.soldierId, asked.heroId);
  freeFromHeroes(kSoldiers, asked.soldierId);
  placeIn(leader, kSoldiers, asked.slot) = asked.soldierId;
}

void City::leadAll(const C2S_Hanger_Add_Unit& asked) {
  for (const C2S_Hanger_Add_Unit::Soldier& each : asked.soldiers) lead({asked.heroId, each.slot, each.soldierId});
  data_ = hero(asked.heroId).at(kSoldiers);
}

void City::leaveHero(const C2S_Hanger_Remove_Unit& asked) {
  leavePlace(hero(asked.heroId), kSoldiers, asked.soldierId);
}

void City::drill(const C2S_Unit_Upgrade& asked) {
  JsonObject& drilled = soldier(asked.soldierId);
  if (asked.levels < 1) throw Refusal("A soldier can't rise by {} levels", asked.levels);
  for (int32_t i = 0; i < asked.levels; ++i) {
    const int32_t level = levelOf(drilled);
    const unitTableItem* const kind = gearGrowth().soldierAt(jsonText(drilled.at("codeName")), level);
    if (!kind) throw Refusal("There is no such soldier");
    takeStep(gearGrowth().soldierLevel(*kind), level, 0);
    drilled["level"] = level + 1;
  }
}

void City::refreshSpeciality(const C2S_Unit_Speciality_Refresh& asked) {
  JsonObject& refreshed = soldier(asked.soldierId);
  const unitTableItem* const kind = gearGrowth().soldierAt(jsonText(refreshed.at("codeName")), levelOf(refreshed));
  const auto* const all = tables_.get<Unit_specialityTableItem>().find("speciality_1");
  if (!kind || !all) throw Refusal("The soldier {} has no speciality", asked.soldierId);
  takeStep(gearGrowth().speciality(*kind), levelOf(refreshed), 0);
  Random chance(static_cast<uint64_t>(toMs(request_.time)));
  data_ = JsonArray{{{"codeName", anySpeciality(*all, chance)}, {"id", 1}, {"status", 0}}};
  refreshed["speciality"] = data_;
}

void City::evolve(const C2S_Unit_Evolution& asked) {
  int32_t quality = 0;
  for (const int64_t id : asked.soldierIds) {
    const JsonObject& given = soldier(id);
    const std::string name = jsonText(given.at("codeName"));
    const unitTableItem* const kind = gearGrowth().soldierAt(name, levelOf(given));
    const auto leads = [&](Json& hero) {
      const JsonArray& led = listIn(hero.as_object(), kSoldiers);
      return std::ranges::find(led, Json(id)) != led.end();
    };
    if (!kind || (quality != 0 && kind->Quality != quality) ||
        std::ranges::any_of(listIn(building("TrainHero"), "heros"), leads))
      throw Refusal("The soldier {} can't be given for another", id);
    quality = kind->Quality;
    eraseIf(listIn(city_, "units"), [id](const Json& each) { return each.at("instanceId") == id; });
    tellLoss("Uni", name, id);
  }
  const auto better = gearGrowth().evolved(quality);
  if (asked.soldierIds.size() != rules::kSoldiersToEvolve || better.empty())
    throw Refusal("{} soldiers of quality {} don't become another", asked.soldierIds.size(), quality);
  Random chance(static_cast<uint64_t>(toMs(request_.time)));
  const auto* const come = better[static_cast<size_t>(chance.whole(0, static_cast<int32_t>(better.size())))];
  data_ = gain({{"Uni", come->ListID, 1}});
}

// ---- Equipment

void City::wear(int64_t heroId, int32_t slot, int64_t equipmentId) {
  JsonObject& wearer = hero(heroId);
  const rules::HeroState state = stateOf(wearer);
  const auto* const kind = tables_.get<EquipmentTableItem>().find(jsonText(equipment(equipmentId).at("codeName")));
  const auto places = rules::gearPlaces(*state.kind);
  if (!kind || slot < 0 || slot >= static_cast<int32_t>(places.size()))
    throw Refusal("The hero {} has no place {}", heroId, slot);
  const rules::GearPlace& place = places[static_cast<size_t>(slot)];
  if (place.type != kind->EquipmentType || place.level > state.level || place.awakenings > state.awakenings)
    throw Refusal("{} doesn't fit into place {} of the hero {}", std::string(kind->ListID), slot, heroId);
  freeFromHeroes(kGear, equipmentId);
  placeIn(wearer, kGear, slot) = equipmentId;
}

void City::putOn(const C2S_Hanger_Add_Equipment& asked) { wear(asked.heroId, asked.slot, asked.equipmentId); }
void City::exchangeFor(const C2S_Hanger_Update_Equipment& asked) { wear(asked.heroId, asked.slot, asked.equipmentId); }
void City::takeOff(const C2S_Hanger_Remove_Equipment& asked) {
  leavePlace(hero(asked.heroId), kGear, asked.equipmentId);
}

void City::forge(const C2S_Forge_Equipment_Upgrade& asked) {
  JsonObject& forged = equipment(asked.equipmentId);
  const auto* const kind = tables_.get<EquipmentTableItem>().find(jsonText(forged.at("codeName")));
  if (!kind || asked.levels < 1) throw Refusal("Nobody forges {} by {} levels", asked.equipmentId, asked.levels);
  for (int32_t i = 0; i < asked.levels; ++i) {
    const int32_t level = levelOf(forged);
    takeStep(gearGrowth().equipmentLevel(*kind, level), level, number(forged, "advanceCount"));
    forged["level"] = level + 1;
  }
}

void City::addStarTo(const C2S_Forge_Equipment_Advanced& asked) {
  JsonObject& forged = equipment(asked.equipmentId);
  const int32_t stars = number(forged, "advanceCount");
  const auto* const kind = tables_.get<EquipmentTableItem>().find(jsonText(forged.at("codeName")));
  const rules::NextStep step = kind ? gearGrowth().equipmentStar(*kind, stars) : rules::NextStep();
  takeStep(step, levelOf(forged), stars);
  const bool worked = tryIt(step);
  if (worked) forged["advanceCount"] = stars + 1;
  data_ = {{"state", worked ? Attempt::kWorked : Attempt::kFailed}};
}

void City::refreshSpecialities(const C2S_Forge_Equipment_Speciality_Refresh& asked) {
  JsonObject& forged = equipment(asked.equipmentId);
  const auto* const kind = tables_.get<EquipmentTableItem>().find(jsonText(forged.at("codeName")));
  const auto* const all = tables_.get<Equipment_specialityTableItem>().find("speciality_1");
  if (!kind || !all) throw Refusal("{} has no specialities", asked.equipmentId);
  const int32_t stars = number(forged, "advanceCount"), places = gearGrowth().specialityPlaces(*kind, stars);
  JsonArray& held = listIn(forged, "speciality");
  eraseIf(held, [](const Json& each) { return each.at("status") != 1; });
  takeStep(gearGrowth().specialities(*kind, stars, static_cast<int32_t>(held.size())), levelOf(forged), stars);
  Random chance(static_cast<uint64_t>(toMs(request_.time)));
  for (int32_t id = 1; id <= places; ++id)
    if (!specialityIn(forged, id))
      held.push_back({{"codeName", anySpeciality(*all, chance)}, {"id", id}, {"status", 0}});
  data_ = held;
}

void City::lockSpeciality(const C2S_Forge_Equipment_Speciality_Lock& asked) {
  JsonObject* const locked = specialityIn(equipment(asked.equipmentId), asked.specialityId);
  if (!locked) throw Refusal("{} has no speciality {}", asked.equipmentId, asked.specialityId);
  (*locked)["status"] = asked.isLocked ? 1 : 0;
}

}  // namespace Ostra
