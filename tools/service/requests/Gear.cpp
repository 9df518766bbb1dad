#include <algorithm>

#include "../Handlers.h"
#include "Heroes.h"
#include "Tasks.h"
#include "rules/Gear.h"
#include "tables/EquipmentTableItem.h"
#include "tables/Equipment_specialityTableItem.h"
#include "tables/Unit_specialityTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"

// Soldiers and equipment of heroes.
namespace Ostra {

namespace {

Json& heroSlot(JsonObject& hero, JsonKey slots, int32_t slot) {
  JsonArray& all = hero[slots].as_array();
  if (slot < 0 || slot >= static_cast<int32_t>(all.size())) throw Refusal("Heroes have no slot {}", slot);
  return all[static_cast<size_t>(slot)];
}

void clearSlot(JsonObject& hero, JsonKey slots, int64_t id) {
  JsonArray& all = hero[slots].as_array();
  const auto place = std::ranges::find(all, Json(id));
  if (id == 0 || place == all.end()) throw Refusal("The hero doesn't have the soldier or equipment {}", id);
  *place = 0;
}

// Selects a random speciality. Its weight determines its chance.
template <class Specialities>
std::string_view randomSpeciality(const Specialities& all, Random& chance) {
  int32_t sum = 0;
  for (int32_t i = 0; i < all.Num; ++i) sum += all.GetEffectWeightByIndex(i);
  int32_t drawn = chance.whole(0, sum), i = 0;
  while (drawn >= all.GetEffectWeightByIndex(i)) drawn -= all.GetEffectWeightByIndex(i++);
  return all.GetEffectByIndex(i).view();
}

JsonObject* specialityIn(JsonObject& piece, int32_t id) {
  for (Json& each : listIn(piece, key::kSpecialities))
    if (each.at(key::kEntryId) == id) return &each.as_object();
  return nullptr;
}

JsonObject& soldier(City& city, int64_t id) { return findIn(listIn(city.stored, field::kSoldiers), id, "soldier"); }
JsonObject& equipment(City& city, int64_t id) {
  return findIn(listIn(city.stored, field::kEquipment), id, "piece of equipment");
}

// Removes a soldier or piece of equipment from the hero that has it.
void removeFromHeroes(City& city, JsonKey slots, int64_t id) {
  for (Json& hero : city.heroes())
    for (Json& place : listIn(hero.as_object(), slots))
      if (place == id) place = 0;
}

// --- Soldiers.

void assignSoldier(City& city, const C2S_Hanger_Update_Unit& asked) {
  JsonObject& leader = city.hero(asked.heroId);
  const JsonObject& led = soldier(city, asked.soldierId);
  const unitTableItem* const kind = rules::GearUpgradeRules(city.tables).soldierAt(nameOf(led), levelOf(led));
  if (!kind || !rules::canBeLed(*kind, levelOf(leader)))
    throw Refusal("The soldier {} can't be led by the hero {}", asked.soldierId, asked.heroId);
  removeFromHeroes(city, key::kSoldierSlots, asked.soldierId);
  heroSlot(leader, key::kSoldierSlots, asked.slot) = asked.soldierId;
}

Json assignSoldiers(City& city, const C2S_Hanger_Add_Unit& asked) {
  for (const C2S_Hanger_Add_Unit::Soldier& each : asked.soldiers)
    assignSoldier(city, {asked.heroId, each.slot, each.soldierId});
  return city.hero(asked.heroId).at(key::kSoldierSlots);
}

void removeSoldier(City& city, const C2S_Hanger_Remove_Unit& asked) {
  clearSlot(city.hero(asked.heroId), key::kSoldierSlots, asked.soldierId);
}

void upgradeSoldier(City& city, const C2S_Unit_Upgrade& asked) {
  JsonObject& drilled = soldier(city, asked.soldierId);
  if (asked.levels < 1) throw Refusal("A soldier can't be upgraded by {} levels", asked.levels);
  for (int32_t i = 0; i < asked.levels; ++i) {
    const int32_t level = levelOf(drilled);
    const unitTableItem* const kind = rules::GearUpgradeRules(city.tables).soldierAt(nameOf(drilled), level);
    if (!kind) throw Refusal("The table unit has no row for the soldier {} of level {}", asked.soldierId, level);
    city.payUpgrade(rules::GearUpgradeRules(city.tables).soldierLevel(*kind), level, 0);
    drilled[key::kLevel] = level + 1;
  }
  countBountyAction(city, BountyAction::UpgradeSoldier);
}

Json refreshSpeciality(City& city, const C2S_Unit_Speciality_Refresh& asked) {
  JsonObject& refreshed = soldier(city, asked.soldierId);
  const unitTableItem* const kind =
      rules::GearUpgradeRules(city.tables).soldierAt(nameOf(refreshed), levelOf(refreshed));
  const auto* const all = city.tables.get<Unit_specialityTableItem>().find("speciality_1");
  if (!kind || !all) throw Refusal("The soldier {} has no speciality", asked.soldierId);
  city.payUpgrade(rules::GearUpgradeRules(city.tables).speciality(*kind), levelOf(refreshed), 0);
  Random chance = city.randomNumbers();
  return refreshed[key::kSpecialities] =
             JsonArray{{{key::kCodeName, randomSpeciality(*all, chance)}, {key::kEntryId, 1}, {key::kStatus, 0}}};
}

JsonArray evolve(City& city, const C2S_Unit_Evolution& asked) {
  int32_t quality = 0;
  for (const int64_t id : asked.soldierIds) {
    const JsonObject& given = soldier(city, id);
    const std::string name = nameOf(given);
    const unitTableItem* const kind = rules::GearUpgradeRules(city.tables).soldierAt(name, levelOf(given));
    const auto leads = [&](Json& hero) {
      const JsonArray& led = listIn(hero.as_object(), key::kSoldierSlots);
      return std::ranges::find(led, Json(id)) != led.end();
    };
    if (!kind || (quality != 0 && kind->Quality != quality) || number(given, key::kIsLocked) == 1 ||
        std::ranges::any_of(city.heroes(), leads))
      throw Refusal("The soldier {} can't be used for an evolution", id);
    quality = kind->Quality;
    eraseIf(listIn(city.stored, field::kSoldiers), [id](const Json& each) { return hasId(each, id); });
    city.tellRemoval("Uni", name, id);
  }
  const auto better = rules::GearUpgradeRules(city.tables).evolved(quality);
  if (asked.soldierIds.size() != rules::kSoldiersToEvolve || better.empty())
    throw Refusal("An evolution needs {} soldiers that can still rise in quality; the request has {} of quality {}",
        rules::kSoldiersToEvolve, asked.soldierIds.size(), quality);
  Random chance = city.randomNumbers();
  const auto* const come = better[static_cast<size_t>(chance.whole(0, static_cast<int32_t>(better.size())))];
  return city.gain({{"Uni", come->ListID, 1}});
}

// --- Equipment.

void equipHero(City& city, int64_t heroId, int32_t slot, int64_t equipmentId) {
  JsonObject& wearer = city.hero(heroId);
  const rules::HeroProgress state = stateOf(city, wearer);
  const auto* const kind =
      city.tables.get<EquipmentTableItem>().find(jsonText(equipment(city, equipmentId).at(key::kCodeName)));
  const auto places = rules::gearSlots(*state.kind);
  if (!kind || slot < 0 || slot >= static_cast<int32_t>(places.size()))
    throw Refusal("The hero {} has no slot {}", heroId, slot);
  const rules::UnlockableGearSlot& place = places[static_cast<size_t>(slot)];
  if (place.type != kind->EquipmentType || !place.isOpen(state.level, state.awakenings))
    throw Refusal("{} doesn't fit into slot {} of the hero {}", std::string(kind->ListID), slot, heroId);
  removeFromHeroes(city, key::kGearSlots, equipmentId);
  heroSlot(wearer, key::kGearSlots, slot) = equipmentId;
}

void addEquipment(City& city, const C2S_Hanger_Add_Equipment& asked) {
  equipHero(city, asked.heroId, asked.slot, asked.equipmentId);
}
void replaceEquipment(City& city, const C2S_Hanger_Update_Equipment& asked) {
  equipHero(city, asked.heroId, asked.slot, asked.equipmentId);
}
void removeEquipment(City& city, const C2S_Hanger_Remove_Equipment& asked) {
  clearSlot(city.hero(asked.heroId), key::kGearSlots, asked.equipmentId);
}

void upgradeEquipment(City& city, const C2S_Forge_Equipment_Upgrade& asked) {
  JsonObject& forged = equipment(city, asked.equipmentId);
  const auto* const kind = city.tables.get<EquipmentTableItem>().find(nameOf(forged));
  if (!kind || asked.levels < 1)
    throw Refusal("The equipment {} can't be upgraded by {} levels", asked.equipmentId, asked.levels);
  for (int32_t i = 0; i < asked.levels; ++i) {
    const int32_t level = levelOf(forged);
    city.payUpgrade(
        rules::GearUpgradeRules(city.tables).equipmentLevel(*kind, level), level, number(forged, key::kStars));
    forged[key::kLevel] = level + 1;
  }
}

Json addStarToEquipment(City& city, const C2S_Forge_Equipment_Advanced& asked) {
  JsonObject& forged = equipment(city, asked.equipmentId);
  const int32_t stars = number(forged, key::kStars);
  const auto* const kind = city.tables.get<EquipmentTableItem>().find(nameOf(forged));
  const rules::NextUpgrade step =
      kind ? rules::GearUpgradeRules(city.tables).equipmentStar(*kind, stars) : rules::NextUpgrade();
  city.payUpgrade(step, levelOf(forged), stars);
  const bool worked = city.tryUpgrade(step);
  if (worked) forged[key::kStars] = stars + 1;
  return {{"state", worked ? UpgradeResult::kWorked : UpgradeResult::kFailed}};
}

Json refreshSpecialities(City& city, const C2S_Forge_Equipment_Speciality_Refresh& asked) {
  JsonObject& forged = equipment(city, asked.equipmentId);
  const auto* const kind = city.tables.get<EquipmentTableItem>().find(nameOf(forged));
  const auto* const all = city.tables.get<Equipment_specialityTableItem>().find("speciality_1");
  if (!kind || !all) throw Refusal("The equipment {} has no specialities", asked.equipmentId);
  const int32_t stars = number(forged, key::kStars),
                places = rules::GearUpgradeRules(city.tables).specialitySlots(*kind, stars);
  JsonArray& held = listIn(forged, key::kSpecialities);
  eraseIf(held, [](const Json& each) { return each.at(key::kStatus) != 1; });
  city.payUpgrade(rules::GearUpgradeRules(city.tables).specialities(*kind, stars, static_cast<int32_t>(held.size())),
      levelOf(forged), stars);
  countBountyAction(city, BountyAction::RefreshEquipment);
  Random chance = city.randomNumbers();
  for (int32_t id = 1; id <= places; ++id)
    if (!specialityIn(forged, id))
      held.push_back({{key::kCodeName, randomSpeciality(*all, chance)}, {key::kEntryId, id}, {key::kStatus, 0}});
  return held;
}

void lockSpeciality(City& city, const C2S_Forge_Equipment_Speciality_Lock& asked) {
  JsonObject* const locked = specialityIn(equipment(city, asked.equipmentId), asked.specialityId);
  if (!locked) throw Refusal("The equipment {} has no speciality {}", asked.equipmentId, asked.specialityId);
  (*locked)[key::kStatus] = asked.isLocked ? 1 : 0;
}

const Handlers kGearOfHeroes = {
    assignSoldier,
    assignSoldiers,
    removeSoldier,
    upgradeSoldier,
    refreshSpeciality,
    evolve,
    addEquipment,
    replaceEquipment,
    removeEquipment,
    upgradeEquipment,
    addStarToEquipment,
    refreshSpecialities,
    lockSpeciality,
};

}  // namespace
}  // namespace Ostra
