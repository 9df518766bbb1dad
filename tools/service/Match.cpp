#include "Match.h"

#include <algorithm>

#include "requests/Heroes.h"
#include "rules/CombatPower.h"
#include "rules/Gear.h"
#include "rules/HeroFormula.h"
#include "rules/Purse.h"
#include "tables/EquipmentTableItem.h"
#include "tables/Feat_talentTableItem.h"
#include "tables/UserArmorTableItem.h"
#include "tables/UserShenqiTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra {

namespace {

std::vector<std::string_view> specialitiesOf(const JsonObject& thing) {
  std::vector<std::string_view> effects;
  for (const Json& each : thing.at(key::kSpecialities).as_array())
    effects.push_back(each.at(key::kCodeName).as_string());
  return effects;
}

// Returns the soldiers or the equipment in these slots of the hero. `list` contains all candidates.
std::vector<const JsonObject*> thingsInSlots(const JsonObject& hero, JsonKey slots, JsonArray& list) {
  std::vector<const JsonObject*> things;
  for (const Json& id : hero.at(slots).as_array())
    if (const auto number = id.to_number<int64_t>(); number != 0) things.push_back(&findIn(list, number, slots.name));
  return things;
}

struct CombatPowerStats {  // the stats that determine the combat power of a hero
  explicit CombatPowerStats(const HeroPropertyDic& stats) {
    for (const auto& [name, value] :
        {std::pair(PropertyType::MaxHP, &MaxHP), std::pair(PropertyType::SecondAttack, &SecondAttack),
            std::pair(PropertyType::SecondCityAttack, &SecondCityAttack),
            std::pair(PropertyType::DamagePlus, &DamagePlus), std::pair(PropertyType::DestroyPlus, &DestroyPlus),
            std::pair(PropertyType::AttackPlus, &AttackPlus), std::pair(PropertyType::DamageDerate, &DamageDerate),
            std::pair(PropertyType::AttackDerate, &AttackDerate), std::pair(PropertyType::FixedDamage, &FixedDamage),
            std::pair(PropertyType::FixedResistance, &FixedResistance),
            std::pair(PropertyType::AttackSpeed, &AttackSpeed)})
      *value = stats[std::string_view(name)].PropertyValue;
  }
  float MaxHP, SecondAttack, SecondCityAttack, DamagePlus, DestroyPlus, AttackPlus, DamageDerate, AttackDerate,
      FixedDamage, FixedResistance, AttackSpeed;
};

class LineupFighters {
public:
  // Skips heroes that don't exist any more: otherwise a wrong lineup would prevent the player's login.
  LineupFighters(City& owner, CityDataField lineup) : owner_(owner) {
    for (const Json& place : groupIn(owner.stored, lineup)[key::kLineupHeroes].as_array())
      if (std::ranges::any_of(
              owner.heroes(), [&](const Json& hero) { return hero.at(key::kId) == place.at(key::kHeroId); }))
        places_.push_back(&place.as_object());
  }
  LineupFighters(City& owner, const JsonObject& place) : owner_(owner), places_{&place} {}

  JsonArray all() {
    JsonArray fighters;
    for (const JsonObject* const place : places_) fighters.push_back(fighter(*place));
    return fighters;
  }

private:
  JsonObject fighter(const JsonObject& place) {
    const JsonObject& hero = heroAt(place);
    const auto soldiers = thingsInSlots(hero, key::kSoldierSlots, listIn(owner_.stored, field::kSoldiers)),
               pieces = thingsInSlots(hero, key::kGearSlots, listIn(owner_.stored, field::kEquipment));
    const JsonObject& at = place.at(key::kPosition).as_object();
    JsonObject result = {{"codeName", hero.at(key::kCodeName)}, {"heroId", hero.at(key::kId)},
        {"advance", hero.at(key::kStars)}, {"exp", 0}, {"level", hero.at(key::kLevel)},
        {"awakenCount", hero.at(key::kAwakenings)}, {"tupoCount", hero.at(key::kBreakthroughs)},
        {"currentPosX", at.at(key::kX)}, {"currentPosY", at.at(key::kY)}, {"index", place.at(key::kAttackIndex)},
        {"callUnits", JsonArray()}};
    for (const auto& [key, things] : {std::pair(key::kLedSoldiers, soldiers), std::pair(key::kWornGear, pieces)})
      for (const JsonObject* const thing : things) listIn(result, key).push_back(*thing);
    for (const JsonKey key : {key::kLedSoldiers, key::kWornGear}) listIn(result, key);

    const rules::HeroProgress state = stateOf(owner_, hero);
    const rules::HeroFormula formula(owner_.tables);
    rules::HeroFormula::StatParts parts = formula.statParts(state, bonusesOf(state, soldiers, pieces));
    addArmour(parts.add);
    addArtefact(parts.add);
    const HeroPropertyDic stats = formula.combined(parts);
    result[key::kCombatPower] = rules::combatPowerOf(CombatPowerStats(stats), owner_.tables.get<globalsTableItem>());
    for (size_t stat = 0; stat < kHeroStats; ++stat) {
      const std::string_view name = kHeroStatNames[stat];
      const float value = stats[stat].PropertyValue;
      const bool isWhole = name == PropertyType::MoraleAddition || name == PropertyType::StrategyBonus;
      result[battleKey(name)] = isWhole ? Json(static_cast<int32_t>(value)) : Json(value);
    }
    return result;
  }

  const JsonObject& heroAt(const JsonObject& place) { return owner_.hero(place.at(key::kHeroId).to_number<int64_t>()); }

  rules::HeroBonusSources bonusesOf(const rules::HeroProgress& hero, const std::vector<const JsonObject*>& soldiers,
      const std::vector<const JsonObject*>& pieces) {
    rules::HeroBonusSources support;
    for (const JsonObject* const soldier : soldiers)
      if (const unitTableItem* const kind =
              rules::GearUpgradeRules(owner_.tables).soldierAt(nameOf(*soldier), levelOf(*soldier)))
        support.soldiers.push_back({kind, specialitiesOf(*soldier)});
    for (const JsonObject* const piece : pieces)
      if (const auto* const kind = owner_.tables.get<EquipmentTableItem>().find(nameOf(*piece)))
        support.equipment.push_back({kind, levelOf(*piece), number(*piece, key::kStars), specialitiesOf(*piece)});
    const auto fates = rules::fatesOf(owner_.tables, hero, [&](std::string_view kind, std::string_view id) -> uint32_t {
      if (kind == "Equ")
        return std::ranges::any_of(support.equipment, [&](const auto& piece) { return piece.kind->ListID == id; });
      if (kind == "Her")
        return std::ranges::any_of(places_, [&](const JsonObject* place) { return nameOf(heroAt(*place)) == id; });
      return kind == "Uni";
    });
    for (size_t i = 0; i < fates.size(); ++i)
      if (fates[i]) support.fates.push_back(hero.kind->GetFateEffByIndex(static_cast<int32_t>(i)));
    return support;
  }

  void addArmour(HeroPropertyDic& to) {
    static const StatColumns<UserArmorTableItem, kGrowingStats> columns;
    JsonObject& armour = armourIn(owner_.stored);
    for (const auto& place : armour[key::kPlaces].as_object()) {
      const JsonObject& worn = place.value().as_object();
      if (worn.at(key::kPiece) == 0) continue;
      const JsonObject& piece =
          findIn(listIn(armour, key::kPieces), worn.at(key::kPiece).to_number<int64_t>(), "armour");
      const auto* const row = owner_.tables.get<UserArmorTableItem>().find(nameOf(piece));
      const float factor = rules::armourFactor(levelOf(worn), number(worn, key::kArmourStars));
      for (size_t stat = 0; row && stat < kGrowingStats; ++stat) to.add(stat, columns(*row, stat) * factor, 0);
    }
  }

  void addArtefact(HeroPropertyDic& to) {
    static const StatColumns<UserShenqiTableItem, kGrowingStats> columns;
    for (const Json& altar : owner_.things())
      if (const Json* const artefact = altar.get_object().if_contains(key::kArtefact))
        if (const auto* const row = owner_.tables.get<UserShenqiTableItem>().find(jsonText(*artefact)))
          for (size_t stat = 0; stat < kGrowingStats; ++stat) to.add(stat, columns(*row, stat), 0);
  }

  City& owner_;
  std::vector<const JsonObject*> places_;
};

// Returns true if the building stores or produces the resource. Only such buildings have loot.
bool containsLoot(const buildingsTableItem* row, std::string_view resource) {
  if (!row) return false;
  return row->ProducesResource == resource || (resource == "Gold" ? row->MaxMoney : row->MaxFood) > 0;
}

// Returns the ids of the building's buffs that haven't ended: rows of the table item_buff.
JsonArray buffsOf(const JsonObject& building, WallTime now) {
  JsonArray buffs;
  if (const Json* const bought = building.if_contains(key::kBuffs))
    for (const Json& buff : bought->as_array())
      if (endOf(buff) > now) buffs.push_back(buff.at(key::kId));
  return buffs;
}

JsonArray buildingsOf(City& defender, const Loot& loot) {
  JsonArray result;
  for (const Json& each : defender.things()) {
    const JsonObject& thing = each.as_object();
    JsonObject building = {{"c", nameOf(thing)}, {"l", levelOf(thing)}, {"id", thing.at(key::kId)},
        {"pos", thing.at(key::kPosition)}, {"sg", JsonArray()}, {"buffEffectIds", buffsOf(thing, defender.now)}};
    for (const JsonKey more : {key::kEndTime, key::kArtefact})
      if (const Json* const value = thing.if_contains(more)) building[more] = *value;
    result.push_back(std::move(building));
  }
  for (const auto& [resource, amount] : {std::pair("Gold", loot.gold), std::pair("Elixir", loot.food)}) {
    std::vector<JsonObject*> stores;
    for (Json& each : result)
      if (JsonObject& building = each.as_object(); containsLoot(
              defender.findRow(textIn(building, key::kBattleCodename), number(building, key::kBattleLevel)), resource))
        stores.push_back(&building);
    const std::vector<int32_t> shares = rules::spread(amount, std::vector<int32_t>(stores.size(), amount));
    for (size_t i = 0; i < stores.size(); ++i)
      listIn(*stores[i], key::kLoot).push_back({{"t", resource}, {"m", shares[i]}});
  }
  return result;
}

// Returns the buffs of a player's talents: ids of rows in the table Buff.
JsonArray talentsOf(City& city) {
  JsonArray buffs;
  const JsonObject* const learnt = groupIn(city.stored, field::kWho)[key::kTalents].if_object();
  for (const Feat_talentTableItem& talent : city.tables.get<Feat_talentTableItem>())
    if (const Json* const level = learnt && talent.Type == 1 ? learnt->if_contains(talent.Action.view()) : nullptr)
      if (jsonText(*level) == std::to_string(talent.Level)) buffs.push_back(Json(talent.Buff_ID.view()));
  return buffs;
}
JsonArray lawsOf(City& city) {
  JsonArray buffs;
  for (const Json& law : listIn(city.stored, field::kBuffs))
    if (const WallTime end = endOf(law); end == WallTime() || end > city.now) buffs.push_back(law.at(key::kBuffId));
  return buffs;
}

JsonArray tacticsOf(City& city) {
  JsonArray tactics;
  for (const Json& used : listIn(groupIn(city.stored, field::kAttackers), key::kUsedTactics))
    for (const Json& known : listIn(city.building("TechLab"), key::kTactics))
      if (known.at(key::kCodeName) == used) tactics.push_back({{"codeName", used}, {"level", known.at(key::kLevel)}});
  return tactics;
}

}  // namespace

JsonArray fightersOf(City& owner, CityDataField lineup) { return LineupFighters(owner, lineup).all(); }

int32_t combatPowerOfHero(City& owner, const JsonObject& hero) {
  const JsonObject alone{{"heroId", hero.at(key::kId)}, {"attackIndex", 1}, {"pos", {{"x", 0}, {"y", 0}}}};
  return LineupFighters(owner, alone).all().front().at(key::kCombatPower).to_number<int32_t>();
}

JsonArray headsOf(const JsonArray& fighters) {
  JsonArray heads;
  for (const Json& hero : fighters)
    heads.push_back({{"id", hero.at(key::kHeroId)}, {"heroId", hero.at(key::kHeroId)},
        {"codename", hero.at(key::kCodeName)}, {"level", hero.at(key::kLevel)}, {"advance", hero.at(key::kAdvance)},
        {"tupoCount", hero.at(key::kBreakthroughs)}, {"awakenCount", hero.at(key::kAwakenings)},
        {"attackIndex", hero.at(key::kIndex)}, {"might", hero.at(key::kCombatPower)}});
  return heads;
}

JsonObject arenaSideOf(City& city, CityDataField lineup) {
  JsonArray buffs = talentsOf(city);
  for (const Json& law : lawsOf(city)) buffs.push_back(law);
  const JsonObject& who = groupIn(city.stored, field::kWho);
  return {{"userId", city.id}, {"cityName", city.stored[field::kName]}, {"cityLevel", city.level()}, {"bugleLevel", 0},
      {"title", city.title()}, {"head", who.at(key::kHead)}, {"heros", fightersOf(city, lineup)},
      {"spells", tacticsOf(city)}, {"buffs", buffs}};
}

JsonObject matchOf(City& attacker, City& defender, const Loot& loot) {
  const JsonObject& who = groupIn(defender.stored, field::kWho);
  const JsonObject honour = {{"win", attacker.global("RAID_HONOR_WIN")}, {"fail", attacker.global("RAID_HONOR_FAIL")}};
  const int32_t score = defender.honour();
  JsonArray buffs = talentsOf(defender), laws = lawsOf(defender);
  buffs.insert(buffs.end(), laws.begin(), laws.end());
  return {{"stageCodename", ""}, {"bugleLevel", 0}, {"heros", fightersOf(attacker, field::kAttackers)},
      {"spells", tacticsOf(attacker)},
      {"oppCity",
          {{"userId", defender.id}, {"name", defender.stored[field::kName]}, {"level", defender.level()},
              {"title", defender.title()}, {"activityTitle", ""}, {"head", who.at(key::kHead)}, {"bugleLevel", 0},
              {"honorScore", score}, {"ranklevel", 0}, {"arenaRank", 0}, {"clanName", defender.clan()}, {"clanId", 0},
              {"clanLevel", 0}, {"gateHonor", honour}, {"honor", honour}, {"instances", buildingsOf(defender, loot)}}},
      {"oppHeros", fightersOf(defender, field::kDefenders)}, {"oppGateHeros", JsonArray()},
      {"buffs", talentsOf(attacker)}, {"lawBuffs", lawsOf(attacker)}, {"oppBuffs", buffs}, {"sameClanFlag", 0},
      {"sneakRate", 0}};
}

}  // namespace Ostra
