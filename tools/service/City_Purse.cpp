#include "City.h"
#include "Defaults.h"
#include "requests/Activities.h"
#include "rules/HeroAndGearCapacity.h"
#include "rules/Levels.h"
#include "rules/Purse.h"
#include "rules/RefillingPoints.h"
#include "tables/att_recover_autoTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/exp_levelsTableItem.h"
#include "tables/unitTableItem.h"
#include "tables/vip_levelsTableItem.h"

// Payments and gains of the player, and the messages about them.
namespace Ostra {

namespace {

constexpr std::pair<std::string_view, CityDataField> kFragments[] = {{"Fra_Her", field::kHeroFragments},
    {"Fra_Uni", field::kSoldierFragments}, {"Fra_Ite", field::kItemFragments}, {"Fra_Equ", field::kEquipmentFragments},
    {"Fra_Arm", field::kArmourFragments}};

Json entryOf(const rules::Price& thing, std::string_view id = "") {
  // Usually "catalog" is the catalogue from the table req, such as "Ite". But for gold, other resources and experience,
  // the client expects the type there: "Gold" instead of "Res".
  const bool hasOwnName = thing.catalog == "Res" || thing.catalog == "Exp" || thing.type == "Gold";
  return {{"catalog", hasOwnName ? thing.type : thing.catalog}, {"type", thing.type}, {"num", thing.num},
      {"extend", ""}, {"extend2", id}, {"extendinfo", nullptr}};
}

bool hasOwnNumber(std::string_view catalog) {
  return catalog == "Her" || catalog == "Uni" || catalog == "Equ" || catalog == "Arm" || catalog == "Spo";
}

}  // namespace

City::Prices City::prices(std::string_view reqListID, int32_t percent) const {
  Prices all = rules::pricesOf(tables, reqListID);
  for (rules::Price& price : all) price.num = static_cast<int32_t>(int64_t{price.num} * percent / 100);
  return all;
}

JsonArray City::listed(const Prices& prices) {
  JsonArray entries;
  for (const rules::Price& price : prices) entries.push_back(entryOf(price));
  return entries;
}

void City::pay(const Prices& prices) {
  Prices paid;
  for (const rules::Price& price : prices)
    if (price.num > 0) {
      change(price, -1);
      paid.push_back(price);
      if (price.catalog == "Gem") countForEvent(*this, WeekEvent::kCost, price.num);
    }
  if (!paid.empty()) tell("C2S_Cost_Push", {{"mgsId", request_.message}, {"data", listed(paid)}});
}

JsonArray City::add(const Prices& gains, bool listsLost) {
  JsonArray all, listed;
  for (const rules::Price& gain : gains) {
    if (gain.catalog == "Gem") countForEvent(*this, WeekEvent::kAdd, gain.num);
    if (gain.catalog == "Uni") countForEvent(*this, WeekEvent::kTrain, gain.num);
    if (hasOwnNumber(gain.catalog)) {
      for (int32_t i = 0; i < gain.num; ++i) listed.push_back(all.emplace_back(addInstance(gain)));
    } else if (gain.num > 0) {
      const bool isLost = isFull(gain.type);
      change(gain, 1);
      all.push_back(entryOf(gain));
      if (!isLost || listsLost) listed.push_back(all.back());
    }
  }
  // Also contains lost gold and food: the client uses the same rule when it adds them to what the player has.
  if (!all.empty()) tell("C2S_Add_Push", {{"mgsId", request_.message}, {"data", all}});
  return listed;
}

void City::requireRoom(const Prices& gains) {
  const auto owned = [this](std::string_view catalog) -> size_t {
    if (catalog == "Her") return heroes().size();
    if (catalog == "Uni") return listIn(stored, field::kSoldiers).size();
    if (catalog == "Equ") return listIn(stored, field::kEquipment).size();
    return catalog == "Arm" ? listIn(armourIn(stored), key::kPieces).size() : 0;
  };
  const rules::HeroAndGearCapacity housing{hallRow(), &rowOf(building("TrainHero"))};
  for (const rules::Price& gain : gains)
    if (!housing.hasRoom(gain.catalog, static_cast<int32_t>(owned(gain.catalog)), gain.num))
      throw Refusal("There is no room for {} {}", gain.num, gain.catalog);
}

void City::refund(const Prices& paid, int32_t before) {
  gain(paid);
  int32_t learnt = 0;
  for (const rules::Price& price : paid)
    if (const auto* const row = tables.get<att_recover_autoTableItem>().find(price.type))
      learnt += price.num * row->CityExp;
  if (learnt == 0) return;
  stored[field::kExp] = number(stored, field::kExp) - learnt;
  stored[field::kLevel] = rules::levelAfter(before, number(stored, field::kExp), tables.get<exp_levelsTableItem>());
}

void City::tellRemoval(const char* catalog, const std::string& codeName, int64_t id) {
  const JsonArray lost = {entryOf({catalog, codeName, 1}, std::to_string(id))};
  tell("C2S_Cost_Push", {{"mgsId", request_.message}, {"data", lost}});
}

Json City::addInstance(const rules::Price& gain) {
  // Ids of heroes, soldiers and other entries are above the ids of buildings. The first hero of a new city has this id.
  constexpr int64_t kFirst = 1'000'000;
  const int64_t id = std::max<int64_t>(kFirst, number(stored, field::kNewest)) + 1;
  stored[field::kNewest] = id;
  std::string type = gain.type;
  if (gain.catalog == "Her") {
    JsonObject hero = {{key::kId, id}, {key::kCodeName, type}, {key::kLevel, 1}};
    completeHero(tables, hero);
    heroes().push_back(std::move(hero));
  } else if (gain.catalog == "Uni") {
    if (const auto* const row = tables.get<unitTableItem>().find(type)) type = std::string(row->ClientName);
    listIn(stored, field::kSoldiers)
        .push_back({{key::kId, id}, {key::kCodeName, type}, {key::kLevel, 1}, {key::kIsLocked, 0},
            {key::kSpecialities, JsonArray()}});
  } else if (gain.catalog == "Spo") {
    listIn(stored, field::kSpoils).push_back({{key::kId, id}, {key::kCodeName, type}, {key::kEndTime, 0}});
  } else if (gain.catalog == "Arm") {
    listIn(armourIn(stored), key::kPieces).push_back({{key::kId, id}, {key::kCodeName, type}});
  } else {
    listIn(stored, field::kEquipment)
        .push_back({{key::kId, id}, {key::kCodeName, type}, {key::kLevel, 1}, {key::kStars, 0},
            {key::kSpecialities, JsonArray()}});
  }
  return entryOf({gain.catalog, type, 1}, std::to_string(id));
}

// Returns the number of a resource, an item or a fragment that the player has.
Json& City::counterOf(const rules::Price& thing) {
  if (thing.type == "Gold") return stored[field::kGold];
  if (thing.type == "Elixir") return stored[field::kFood];
  if (thing.catalog == "Gem") return stored[field::kGems];
  if (thing.catalog == "Honor") return groupIn(stored, field::kCounts)[key::kHonour];
  const bool isFragment = thing.catalog == "Fra";
  if (!isFragment && thing.catalog != "Ite" && thing.catalog != "Tok")
    throw Error("Unknown kind of price or reward: '{}'", thing.catalog);
  const auto fragments = [&] {
    for (const auto& [start, name] : kFragments)
      if (thing.type.starts_with(start)) return name;
    throw Error(
        "The id of the fragment '{}' must begin with Fra_Her, Fra_Uni, Fra_Ite, Fra_Equ or Fra_Arm", thing.type);
  };
  JsonArray& list = isFragment               ? listIn(stored, fragments())
                    : thing.catalog == "Ite" ? listIn(stored[field::kGoods].as_object(), key::kGoods)
                                             : listIn(stored, field::kTokens);
  const JsonKey name = isFragment ? key::kCodeName : key::kType;
  for (Json& each : list)
    if (jsonText(each.at(name)) == thing.type) return each.as_object()[key::kNum];
  list.push_back({{name, thing.type}, {key::kNum, 0}});
  return list.back().as_object()[key::kNum];
}

static void needs(const rules::Price& price, int32_t owned) {
  if (owned < price.num) throw Refusal("{} {} are needed, but the player has {}", price.num, price.type, owned);
}

RaidLoss& City::recentLoss() {
  constexpr auto kLongest = std::chrono::minutes(5);
  RaidLoss& loss = stored.serverOnly.lost;
  if (now - loss.time > kLongest) loss = {};
  return loss;
}

static void needsOrLost(City& city, const rules::Price& price, int32_t owned) {
  RaidLoss& loss = city.recentLoss();
  int32_t none = 0;
  int32_t& lost = price.type == "Gold" ? loss.gold : price.type == "Elixir" ? loss.food : none;
  needs(price, rules::changed(owned, lost));
  lost -= std::max(0, price.num - owned);
}

void City::change(const rules::Price& thing, int32_t sign) {
  if (thing.type == "Exp_City") return addExperience(thing.num);
  if (thing.type == "Exp_Vip") {
    JsonObject& vip = groupIn(stored, field::kVip);
    vip[key::kVipLevel] = rules::vipLevel(addTo(vip, key::kVipExp, thing.num), tables.get<vip_levelsTableItem>());
    return;
  }
  if (thing.catalog == "Pnt") return changePoints(thing, sign);
  Json& count = counterOf(thing);
  const int32_t before = count.is_null() ? 0 : count.to_number<int32_t>();
  if (sign < 0) needsOrLost(*this, thing, before);
  count = rules::changed(before, int64_t{sign} * thing.num, capacity(thing.type));
}

int32_t City::capacity(std::string_view resource) {
  if (resource != "Gold" && resource != "Elixir") return rules::kBoundless;
  int32_t most = 0;
  for (const Json& each : things()) {
    const buildingsTableItem* const row = findRow(nameOf(each), levelOf(each));
    if (row) most += resource == "Gold" ? row->MaxMoney : row->MaxFood;
  }
  return most;
}

bool City::isFull(std::string_view resource) {
  const int32_t held = resource == "Gold"     ? number(stored, field::kGold)
                       : resource == "Elixir" ? number(stored, field::kFood)
                                              : 0;
  return held >= capacity(resource);
}

void City::addExperience(int32_t points) {
  const int32_t exp = rules::changed(number(stored, field::kExp), points);
  const int32_t reached = rules::levelAfter(level(), exp, tables.get<exp_levelsTableItem>());
  stored[field::kExp] = exp;
  const int32_t before = level();
  if (reached == before) return;
  refillPoints();
  stored[field::kLevel] = reached;
  markLevels(*this, before);
}

void City::changePoints(const rules::Price& changed, int32_t sign) {
  refillPoints();
  for (Json& each : listIn(stored, field::kPoints)) {
    JsonObject& points = each.as_object();
    if (nameOf(points) != changed.type) continue;
    const int32_t before = number(points, key::kCurrentPoints);
    if (sign < 0) needs(changed, before);
    points[key::kCurrentPoints] = rules::changed(before, int64_t{sign} * changed.num);
    const auto* const row = tables.get<att_recover_autoTableItem>().find(changed.type);
    // Sends no message, because the client adds this experience itself.
    if (sign < 0 && row) addExperience(changed.num * row->CityExp);
  }
}

// Adds the action points, and other points that refill over time, for the time since the last call. Call it before the
// maximum of these points increases: otherwise the higher maximum would also count for the time before.
void City::refillPoints() {
  for (Json& each : listIn(stored, field::kPoints)) {
    JsonObject& points = each.as_object();
    const std::string codename = nameOf(points);
    const auto* const row = tables.get<att_recover_autoTableItem>().find(codename);
    if (!row) continue;
    // For example, the maximum of the points "Pnt_AP" gets the bonus "APMax".
    const int32_t more = static_cast<int32_t>(modifierOf(codename.substr(4) + "Max").add);
    const int32_t most = rules::pointCapacity(*row, level(), featLevel()) + more;
    const rules::RefillingPoints refilled =
        rules::refilled({number(points, key::kCurrentPoints), timeIn(points, key::kLastRefill)}, most,
            row->RecoverPoint, std::chrono::minutes(row->RecoverIntervalMin), now + kClientAhead);
    points[key::kCurrentPoints] = refilled.num;
    points[key::kMaximumPoints] = most;
    points[key::kLastRefill] = toMs(refilled.num < most ? refilled.recovered : now);
  }
}

}  // namespace Ostra
