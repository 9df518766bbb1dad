#include <algorithm>

#include "City.h"
#include "tables/FragmentTableItem.h"
#include "tables/UserArmorTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra {

// ---- Fragments

void City::payFragments(const FragmentTableItem* whole) {
  if (!whole || whole->TargetID.empty()) throw Refusal("Nothing is made of these fragments");
  const auto held = [&](std::string_view type) {
    for (const char* const list :
        {"heroFragments", "unitFragments", "itemFragments", "equipmentFragments", "armorFragments"})
      for (const Json& each : listIn(city_, list))
        if (jsonText(each.at("codeName")) == type) return number(each.as_object(), "num");
    return 0;
  };
  const auto price = rules::fragmentsFor(*whole, held(whole->ListID), held(whole->AlmightyName));
  if (price.empty()) throw Refusal("There aren't enough of {}", std::string(whole->ListID));
  pay(needs(price));
}

void City::compose(const C2S_Item_Fragment& asked) {
  constexpr const char* kCatalogues[] = {"", "Her", "Uni", "Equ", "Ite"};  // by the kind of what is made
  const auto* const whole = tables_.get<FragmentTableItem>().find(asked.listID);
  if (!whole || whole->FragmentType < 1 || whole->FragmentType >= static_cast<int32_t>(std::size(kCatalogues)))
    throw Refusal("Nobody makes anything of '{}'", asked.listID);
  const std::string_view catalogue = kCatalogues[whole->FragmentType];
  if (catalogue == "Her") needRoomFor(1);
  payFragments(whole);
  std::string made = whole->TargetID;
  if (const auto* const soldier = gearGrowth().soldierAt(made, 1)) made = soldier->ListID;
  data_ = gain({{std::string(catalogue), made, 1}});
}

// ---- The player's armour

JsonObject& City::armour() {
  Json& all = city_["userArmour"];
  if (!all.is_object()) {
    const JsonObject plain = {{"level", 1}, {"stars", 0}, {"piece", 0}};
    all = {{"places", {{"1", plain}, {"2", plain}, {"3", plain}, {"4", plain}}}, {"pieces", JsonArray()}};
  }
  return all.get_object();
}

JsonObject& City::armourPlace(const std::string& key) {
  Json* const place = armour()["places"].as_object().if_contains(key);
  if (!place) throw Refusal("Nobody wears armour at '{}'", key);
  return place->as_object();
}

void City::makeArmour(const C2S_UserEquipment_Armor_Fragment& asked) {
  const auto fragments = tables_.get<FragmentTableItem>();
  const auto whole =
      std::ranges::find_if(fragments, [&](const FragmentTableItem& row) { return row.TargetID == asked.armorListID; });
  if (!tables_.get<UserArmorTableItem>().find(asked.armorListID) || whole == fragments.end())
    throw Refusal("There is no armour '{}'", asked.armorListID);
  payFragments(whole);
  gain({{"Arm", asked.armorListID, 1}});
  data_ = {{"instanceId", city_["newest"]}};
}

void City::breakUpArmour(const C2S_UserEquipment_Armor_Decompose& asked) {
  constexpr int32_t kShare = 2;  // of the fragments that it was made of
  std::vector<Need> back;
  for (const int64_t id : asked.guids) {
    JsonArray& pieces = listIn(armour(), "pieces");
    const auto piece = std::ranges::find_if(pieces, [id](const Json& each) { return each.at("instanceId") == id; });
    const bool isWorn = std::ranges::any_of(
        armour()["places"].as_object(), [id](const auto& place) { return place.value().at("piece") == id; });
    if (piece == pieces.end() || isWorn) throw Refusal("The armour {} can't be broken up", id);
    const std::string name = jsonText(piece->at("codeName"));
    const auto* const row = tables_.get<UserArmorTableItem>().find(name);
    const auto* const fragment = row ? tables_.get<FragmentTableItem>().find(row->DecomposeReturn) : nullptr;
    if (!fragment || !row->IsDecompose) throw Refusal("{} can't be broken up", name);
    back.push_back({"Fra", fragment->ListID, fragment->Num / kShare});
    pieces.erase(piece);
    tellLoss("Arm", name, id);
  }
  data_ = gain(back);
}

void City::wearArmour(const C2S_UserEquipment_Armor_Add& asked) {
  JsonObject& place = armourPlace(asked.key);
  for (const Json& piece : listIn(armour(), "pieces"))
    if (piece.at("instanceId") == asked.guid) {
      const auto* const row = tables_.get<UserArmorTableItem>().find(jsonText(piece.at("codeName")));
      if (!row || row->Part != asked.key) throw Refusal("The armour {} doesn't fit at {}", asked.guid, asked.key);
      place["piece"] = asked.guid;
      return;
    }
  throw Refusal("The player has no armour {}", asked.guid);
}

void City::exchangeArmour(const C2S_UserEquipment_Armor_Update& asked) {
  takeOffArmour({asked.key, asked.guid});
  wearArmour({asked.key, asked.newGuid});
}

void City::takeOffArmour(const C2S_UserEquipment_Armor_Remove& asked) {
  Json& worn = armourPlace(asked.key)["piece"];
  if (asked.guid == 0 || worn != asked.guid) throw Refusal("The armour {} isn't worn at {}", asked.guid, asked.key);
  worn = 0;
}

void City::raiseArmour(const C2S_UserEquipment_Part_Level_Up& asked) {
  JsonObject& place = armourPlace(asked.key);
  const int32_t level = levelOf(place);
  if (asked.level != level + 1) throw Refusal("Armour rises level by level");
  takeStep(gearGrowth().armourLevel(level), level, number(place, "stars"));
  place["level"] = asked.level;
}

void City::addStarToArmour(const C2S_UserEquipment_Part_Advance_Up& asked) {
  JsonObject& place = armourPlace(asked.key);
  const int32_t stars = number(place, "stars");
  if (asked.advanceCount != stars + 1) throw Refusal("Armour gets stars one by one");
  takeStep(gearGrowth().armourStar(stars), levelOf(place), stars);
  place["stars"] = asked.advanceCount;
}

}  // namespace Ostra
