#pragma once

#include <concepts>

#include "CityJson.h"
#include "ServerOnlyPlayerData.h"

namespace Ostra {

// A field in the JSON data of a city. StoredCity accepts only these constants, so that misspelt names don't compile.
struct CityDataField : JsonKey {
  using JsonKey::JsonKey;
};

namespace field {

// --- The player.
constexpr CityDataField kName{"name"};
constexpr CityDataField kLevel{"level"}, kExp{"exp"};  // level and experience of the city; experience raises the level
constexpr CityDataField kFounded{"createTime"};        // time of the first login in ms; 0: the player never logged in
// The portrait, the title, the official rank, talents, and other data, such as the possible rewards for answering the
// people's question.
constexpr CityDataField kWho{"userExInfoVO"};
constexpr CityDataField kVip{"cityVipInfo"};  // payments and VIP level
constexpr CityDataField kRecord{"record"};    // statistics of raids, such as their number and the total loot
constexpr CityDataField kGuides{"guides"};    // finished parts of the tutorial
constexpr CityDataField kClan{"clan"};        // {"name": ...}; missing: the player has none

// --- Counters, by name.
// Counters of 32 bits, such as "Honor"; rules/Daily.h says which ones are reset each day.
constexpr CityDataField kCounts{"propertyIntValue"};
// Numbers of 64 bits: times in ms, such as "LoginTime", and "Max_Instance_ID".
constexpr CityDataField kLongValues{"propertyLongValue"};
constexpr CityDataField kTexts{"propertyStringValue"};
constexpr CityDataField kRecruited{"propertyTimesMap"};  // number of today's recruits of the kind HeroRecruitKind::Soul
constexpr CityDataField kPoints{"recoverAtts"};          // points that refill over time, such as "Pnt_AP"

// --- Property.
constexpr CityDataField kGold{"gold"}, kFood{"food"}, kGems{"gem"};
constexpr CityDataField kGoods{"item"};        // items, as {"goods": [...]}
constexpr CityDataField kTokens{"tokens"};     // currencies that only some features accept
constexpr CityDataField kThings{"instances"};  // buildings, decorations and obstacles; the tavern's data has the heroes
constexpr CityDataField kSoldiers{"units"};
constexpr CityDataField kEquipment{"equipments"};
// The player's own armour: its slots ("places") by key, and all "pieces".
constexpr CityDataField kArmour{"userArmour"};
constexpr CityDataField kSpoils{"spoils"};  // chests that take time to open
constexpr CityDataField kHeroFragments{"heroFragments"}, kSoldierFragments{"unitFragments"},
    kItemFragments{"itemFragments"}, kEquipmentFragments{"equipmentFragments"}, kArmourFragments{"armorFragments"};
// The last id given to a hero, a soldier, a chest, or a piece of equipment or armour; not sent to the client.
constexpr CityDataField kNewest{"newest"};

// --- Buffs, events, offers, tasks, and saved layouts.
constexpr CityDataField kBuffs{"buffs"};             // the shield and laws
constexpr CityDataField kActivities{"activitys"};    // the weekly event, monthly cards and the like
constexpr CityDataField kOffers{"rarities"};         // today's goods of the merchant for rare goods
constexpr CityDataField kBounties{"randomTaskVO"};   // the board of bounty tasks
constexpr CityDataField kLayouts{"buildingLineUp"};  // saved layouts of the buildings, by slot

// --- Lineups.
constexpr CityDataField kAttackers{"attackLineup"}, kDefenders{"defenseLineup1"}, kArenaLineup{"arenaDefenseLineup"},
    kDrillLineup{"drillLineup"};

// --- Results of battles.
// For each stage, by its id: {star: the most stars won, times: today's attempts}.
constexpr CityDataField kStages{"stages"};
// By the id of a row of the table PVE_LEVEL: the most stars won, and the end of the last battle. Battles at the
// levels of kFinds don't count.
constexpr CityDataField kLevels{"pveLevelVO"};
constexpr CityDataField kExamined{"majiaMap"};  // passed stages of the reviewers' edition
constexpr CityDataField kTower{"tower"};        // the highest floor that the player has passed this week
// The highest floor of the tower ever passed. Only sent to the client; ServerOnlyPlayerData stores it.
constexpr CityDataField kHighestFloor{"highestFloor"};
// Number of cities that the player has beaten today in the expedition.
constexpr CityDataField kExpedition{"expedition"};
constexpr CityDataField kAffairs{"affairVO"};  // this week's military affairs at the town hall
// The levels that the player can explore today. `event`: id of a row of PVE_LEVEL; `times`: attempts so far.
constexpr CityDataField kFinds{"explore"};
constexpr CityDataField kArena{"arena"};  // today's attempts in the arena; the client also finds its rank here
// This week's drill, a ranking of hero battles with special rules: season, points, opponent.
constexpr CityDataField kDrill{"drill"};
// Today's attempts in the drill, and the additional attempts bought today.
constexpr CityDataField kDrillTries{"arenaRank"};
constexpr CityDataField kReports{"reports"};  // the last raids on this city

}  // namespace field

// How far the time of a request may be behind the service's clock. The request needs time to arrive, and the client
// corrects its clock only from time to time, such as at heartbeats.
constexpr std::chrono::minutes kLongestDelay{1};

// The stored data of a player's city. References to members stay valid when members are added, because enough memory is
// reserved.
class StoredCity {
public:
  StoredCity() = default;
  StoredCity(JsonObject all);  // reads the JSON that text() writes
  StoredCity(const StoredCity& other) : StoredCity(other.clientData()) { serverOnly = other.serverOnly; }
  StoredCity(StoredCity&&) = default;
  StoredCity& operator=(StoredCity&&) = default;
  std::string text() const { return text(clientText()); }
  // Adds `serverOnly` to `client`, the city's JSON text from clientText().
  std::string text(std::string client) const;
  std::string clientText() const { return writeJson(clientData_); }

  Json& operator[](CityDataField part) { return clientData_.get_object()[part]; }
  const Json& at(CityDataField part) const { return clientData().at(part); }
  const Json* find(CityDataField part) const { return clientData().if_contains(part); }
  void erase(CityDataField part) { clientData_.get_object().erase(part); }
  const JsonObject& clientData() const { return clientData_.get_object(); }  // the city without `serverOnly`

  // If the last change of the city was later than `now`, the computer's clock has been set back. Then moves the times
  // of the city back, too. Otherwise, for example, no building would be finished until the clock has reached the old
  // time again. Ignores differences up to kLongestDelay.
  void followClock(WallTime now);

  ServerOnlyPlayerData serverOnly;

private:
  Json clientData_ = JsonObject();
};

// A template, because JsonObject converts to StoredCity.
inline int32_t number(const std::same_as<StoredCity> auto& city, CityDataField part) {
  return number(city.clientData(), part);
}
inline JsonArray& listIn(StoredCity& city, CityDataField part) {
  Json& list = city[part];
  return list.is_array() ? list.get_array() : list.emplace_array();
}
inline JsonObject& groupIn(StoredCity& city, CityDataField part) {
  Json& group = city[part];
  return group.is_object() ? group.get_object() : group.emplace_object();
}
JsonObject& armourIn(StoredCity& city);  // adds plain armour if the city has none

}  // namespace Ostra
