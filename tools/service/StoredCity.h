#pragma once

#include "CityJson.h"
#include "ServerOnlyData.h"

namespace Ostra {

// The name of a member of a stored city. StoredCity accepts only these constants, so that misspelt names don't compile.
struct CityField {
  std::string_view name;  // as in the login's answer; the client, scripts and saved cities use it
};

namespace field {

// --- The player.
constexpr CityField kName{"name"};
constexpr CityField kLevel{"level"}, kExp{"exp"};  // level and experience of the city; experience raises the level
constexpr CityField kFounded{"createTime"};        // in milliseconds; 0: the player never logged in
constexpr CityField kWho{"userExInfoVO"};          // avatar, title, official rank, talents, and the question of the day
constexpr CityField kVip{"cityVipInfo"};           // payments and VIP level
constexpr CityField kRecord{"record"};             // numbers of battles and victories, and the total loot
constexpr CityField kGuides{"guides"};             // finished parts of the tutorial
constexpr CityField kClan{"clan"};                 // {"name": ...}; missing: the player has none

// --- Counters, by name.
constexpr CityField kCounts{"propertyIntValue"};  // such as "Honor"; rules/Daily.h says which ones are reset each day
constexpr CityField kLongValues{
    "propertyLongValue"};  // 64 bits: times in ms such as "LoginTime", and "Max_Instance_ID"
constexpr CityField kTexts{"propertyStringValue"};
constexpr CityField kRecruited{"propertyTimesMap"};  // number of recruits by kind: today and in total
constexpr CityField kPoints{"recoverAtts"};          // points that refill over time, such as "Pnt_AP"

// --- Property.
constexpr CityField kGold{"gold"}, kFood{"food"}, kGems{"gem"};
constexpr CityField kGoods{"item"};        // {"goods": [...]}
constexpr CityField kTokens{"tokens"};     // currencies that only some features accept
constexpr CityField kThings{"instances"};  // buildings and decorations; the tavern holds the heroes
constexpr CityField kSoldiers{"units"};
constexpr CityField kEquipment{"equipments"};
constexpr CityField kArmour{"userArmour"};  // the player's own armour: "places" by key, and all "pieces"
constexpr CityField kSpoils{"spoils"};      // chests that take time to open
constexpr CityField kHeroFragments{"heroFragments"}, kSoldierFragments{"unitFragments"},
    kItemFragments{"itemFragments"}, kEquipmentFragments{"equipmentFragments"}, kArmourFragments{"armorFragments"};
// The last id given to a hero, a soldier, a chest, or a piece of equipment or armour; not sent to the client.
constexpr CityField kNewest{"newest"};

// --- Things with an end time.
constexpr CityField kBuffs{"buffs"};             // the shield and laws
constexpr CityField kActivities{"activitys"};    // the weekly event, monthly cards and the like
constexpr CityField kOffers{"rarities"};         // today's goods of the merchant for rare goods
constexpr CityField kBounties{"randomTaskVO"};   // the board of bounty tasks
constexpr CityField kLayouts{"buildingLineUp"};  // saved layouts of the buildings, by slot

// --- Lineups.
constexpr CityField kAttackers{"attackLineup"}, kDefenders{"defenseLineup1"}, kArenaLineup{"arenaDefenseLineup"},
    kDrillLineup{"drillLineup"};

// --- Results of battles.
constexpr CityField kStages{"stages"};  // {id: {star, times}}: the most stars won at each stage, and today's attempts
constexpr CityField kLevels{"pveLevelVO"};      // stars and attempts as in kStages, for the rows of the table PVE_LEVEL
constexpr CityField kExamined{"majiaMap"};      // passed stages of the reviewers' edition
constexpr CityField kTower{"tower"};            // the highest floor of this week
constexpr CityField kExpedition{"expedition"};  // number of cities that the player has beaten today in the expedition
constexpr CityField kAffairs{"affairVO"};       // this week's event of the town hall
// Today's free levels, found while exploring: `uuid`, `event` (a row of PVE_LEVEL), `times`.
constexpr CityField kFinds{"explore"};
constexpr CityField kArena{"arena"};  // the player's rank in the arena, and today's attempts
constexpr CityField kDrill{"drill"};  // the week's drill: season, points, opponent
// Today's attempts in the drill, and the attempts that the player has bought.
constexpr CityField kDrillTries{"arenaRank"};
constexpr CityField kReports{"reports"};  // the last raids on this city

}  // namespace field

// How far the time of a request may be behind the service's clock. The request needs time to arrive, and the client
// corrects its clock only at each heartbeat.
constexpr std::chrono::minutes kLongestDelay{1};

// The stored data of a player's city. References to members stay valid when members are added, because enough memory is
// reserved.
class StoredCity {
public:
  StoredCity() = default;
  StoredCity(JsonObject all);  // in the format of text()
  StoredCity(const StoredCity& other) : StoredCity(other.clientData()) { serverOnly = other.serverOnly; }
  StoredCity(StoredCity&&) = default;
  StoredCity& operator=(StoredCity&&) = default;
  std::string text() const { return text(clientText()); }
  std::string text(std::string client) const;  // `client` is the result of clientText()
  std::string clientText() const { return writeJson(clientData_); }

  Json& operator[](CityField part) { return clientData_.get_object()[part.name]; }
  const Json& at(CityField part) const { return clientData().at(part.name); }
  const Json* find(CityField part) const { return clientData().if_contains(part.name); }
  void erase(CityField part) { clientData_.get_object().erase(part.name); }
  const JsonObject& clientData() const { return clientData_.get_object(); }  // the city without `serverOnly`

  // The computer's clock may have been ahead for a while. If the city's last request is later than `now`, this moves
  // all times of the city back by the difference: otherwise nothing would be finished until the wrong time has come.
  void followClock(WallTime now);

  ServerOnlyData serverOnly;

private:
  Json clientData_ = JsonObject();
};

inline int32_t number(const StoredCity& city, CityField part) { return number(city.clientData(), part.name); }
inline JsonArray& listIn(StoredCity& city, CityField part) {
  Json& list = city[part];
  return list.is_array() ? list.get_array() : list.emplace_array();
}
inline JsonObject& groupIn(StoredCity& city, CityField part) {
  Json& group = city[part];
  return group.is_object() ? group.get_object() : group.emplace_object();
}

}  // namespace Ostra
