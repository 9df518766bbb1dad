#include <algorithm>

#include "../Handlers.h"
#include "Heroes.h"
#include "net/messages/City.h"
#include "rules/Gear.h"
#include "tables/FragmentTableItem.h"
#include "tables/UserArmorTableItem.h"
#include "tables/unitTableItem.h"

// Heroes, soldiers, equipment and items that are made of fragments, and the player's own armour.
namespace Ostra {

namespace {

// --- Fragments.

void payFragments(City& city, const FragmentTableItem* whole) {
  if (!whole || whole->TargetID.empty()) throw Refusal("Fragments of this type can't be combined to anything");
  const auto held = [&](std::string_view type) {
    for (const CityDataField list : {field::kHeroFragments, field::kSoldierFragments, field::kItemFragments,
             field::kEquipmentFragments, field::kArmourFragments})
      for (const Json& each : listIn(city.stored, list))
        if (nameOf(each) == type) return number(each, key::kNum);
    return 0;
  };
  const auto price = rules::fragmentsFor(*whole, held(whole->ListID), held(whole->AlmightyName));
  if (price.empty()) throw Refusal("The player has too few fragments of {}", std::string(whole->ListID));
  city.pay(price);
}

JsonArray combineFragments(City& city, const C2S_Item_Fragment& asked) {
  // What this request makes of fragments, by the column FragmentType: a hero, a soldier, a piece of equipment, or an
  // item. Armour has a request of its own.
  constexpr const char* kCatalogues[] = {"", "Her", "Uni", "Equ", "Ite"};
  const auto* const whole = city.tables.get<FragmentTableItem>().find(asked.listID);
  if (!whole || whole->FragmentType < 1 || whole->FragmentType >= static_cast<int32_t>(std::size(kCatalogues)))
    throw Refusal("The fragments '{}' can't be combined", asked.listID);
  const std::string_view catalogue = kCatalogues[whole->FragmentType];
  city.requireRoom({{std::string(catalogue), whole->TargetID, 1}});
  payFragments(city, whole);
  std::string made = whole->TargetID;
  if (const auto* const soldier = rules::GearUpgradeRules(city.tables).soldierAt(made, 1)) made = soldier->ListID;
  return city.gain({{std::string(catalogue), made, 1}});
}

// --- The player's armour.

JsonObject& armourPlace(City& city, const std::string& key) {
  Json* const place = armourIn(city.stored)[key::kPlaces].as_object().if_contains(key);
  if (!place) throw Refusal("There is no armour slot '{}'", key);
  return place->as_object();
}

Json makeArmour(City& city, const C2S_UserEquipment_Armor_Fragment& asked) {
  const auto fragments = city.tables.get<FragmentTableItem>();
  const auto whole =
      std::ranges::find_if(fragments, [&](const FragmentTableItem& row) { return row.TargetID == asked.armorListID; });
  if (!city.tables.get<UserArmorTableItem>().find(asked.armorListID) || whole == fragments.end())
    throw Refusal("Unknown armour '{}'", asked.armorListID);
  city.requireRoom({{"Arm", asked.armorListID, 1}});
  payFragments(city, whole);
  city.gain({{"Arm", asked.armorListID, 1}});
  return {{"instanceId", city.stored[field::kNewest]}};
}

JsonArray dismantleArmour(City& city, const C2S_UserEquipment_Armor_Decompose& asked) {
  City::Prices back;
  for (const int64_t id : asked.guids) {
    JsonArray& pieces = listIn(armourIn(city.stored), key::kPieces);
    const auto piece = std::ranges::find_if(pieces, [id](const Json& each) { return hasId(each, id); });
    const bool isWorn = std::ranges::any_of(armourIn(city.stored)[key::kPlaces].as_object(),
        [id](const auto& place) { return place.value().at(key::kPiece) == id; });
    if (piece == pieces.end() || isWorn) throw Refusal("The armour {} is worn or doesn't exist", id);
    const std::string name = nameOf(*piece);
    const auto* const row = city.tables.get<UserArmorTableItem>().find(name);
    const auto* const fragment = row ? city.tables.get<FragmentTableItem>().find(row->DecomposeReturn) : nullptr;
    if (!fragment || !row->IsDecompose) throw Refusal("Armour of type {} can't be broken up", name);
    back.push_back({"Fra", fragment->ListID, rules::armourFragments(fragment->Num)});
    pieces.erase(piece);
    city.tellRemoval("Arm", name, id);
  }
  return city.gain(back);
}

void equipArmour(City& city, const C2S_UserEquipment_Armor_Add& asked) {
  JsonObject& place = armourPlace(city, asked.key);
  for (const Json& piece : listIn(armourIn(city.stored), key::kPieces))
    if (piece.at(key::kId) == asked.guid) {
      const auto* const row = city.tables.get<UserArmorTableItem>().find(nameOf(piece));
      if (!row || row->Part != asked.key)
        throw Refusal("The armour {} doesn't fit into the slot '{}'", asked.guid, asked.key);
      place[key::kPiece] = asked.guid;
      return;
    }
  throw Refusal("The player has no armour {}", asked.guid);
}

void unequipArmour(City& city, const C2S_UserEquipment_Armor_Remove& asked) {
  Json& worn = armourPlace(city, asked.key)[key::kPiece];
  if (asked.guid == 0 || worn != asked.guid)
    throw Refusal("The armour {} isn't in the slot '{}'", asked.guid, asked.key);
  worn = 0;
}

void replaceArmour(City& city, const C2S_UserEquipment_Armor_Update& asked) {
  unequipArmour(city, {asked.key, asked.guid});
  equipArmour(city, {asked.key, asked.newGuid});
}

void upgradeArmour(City& city, const C2S_UserEquipment_Part_Level_Up& asked) {
  JsonObject& place = armourPlace(city, asked.key);
  const int32_t level = levelOf(place);
  if (asked.level != level + 1) throw Refusal("Armour can only be upgraded by one level at a time");
  city.payUpgrade(rules::GearUpgradeRules(city.tables).armourLevel(level), level, number(place, key::kArmourStars));
  place[key::kLevel] = asked.level;
}

void addStarToArmour(City& city, const C2S_UserEquipment_Part_Advance_Up& asked) {
  JsonObject& place = armourPlace(city, asked.key);
  const int32_t stars = number(place, key::kArmourStars);
  if (asked.advanceCount != stars + 1) throw Refusal("Armour can only get one star at a time");
  city.payUpgrade(rules::GearUpgradeRules(city.tables).armourStar(stars), levelOf(place), stars);
  place[key::kArmourStars] = asked.advanceCount;
}

const Handlers kArmour = {
    combineFragments,
    makeArmour,
    dismantleArmour,
    equipArmour,
    replaceArmour,
    unequipArmour,
    upgradeArmour,
    addStarToArmour,
};

}  // namespace
}  // namespace Ostra
