#pragma once

#include "KeptValues.h"
#include "Secrets.h"

namespace Ostra {

// A member of a kept city. Only these lead into one, so a slip of the pen doesn't compile.
struct Part {
  std::string_view name;  // as the login tells it: the client, scripts and saved cities know it
};

namespace part {

// --- Who he is.
constexpr Part kName{"name"};
constexpr Part kLevel{"level"}, kExp{"exp"};  // of the city: experience raises it
constexpr Part kFounded{"createTime"};        // in milliseconds; 0: he never was here
constexpr Part kWho{"userExInfoVO"};          // head, title, official rank and talents, the question that he is asked
constexpr Part kVip{"cityVipInfo"};           // what he paid, and the level that this gave him
constexpr Part kRecord{"record"};             // how often he fought and won, how much he took
constexpr Part kGuides{"guides"};             // that he has finished
constexpr Part kClan{"clan"};                 // {"name": ...}: the one that he founded

// --- Counters with names of their own.
constexpr Part kCounts{"propertyIntValue"};  // "Honor" is one; those that begin with "Daily" end with the day
constexpr Part kInstants{"propertyLongValue"};
constexpr Part kTexts{"propertyStringValue"};
constexpr Part kRecruited{"propertyTimesMap"};  // how often in each way: today, and in all
constexpr Part kPoints{"recoverAtts"};          // strength and the like, which comes back by itself

// --- What he has.
constexpr Part kGold{"gold"}, kFood{"food"}, kGems{"gem"};
constexpr Part kGoods{"item"};        // {"goods": [...]}
constexpr Part kTokens{"tokens"};     // what is paid with in some places only
constexpr Part kThings{"instances"};  // buildings and decorations; the tavern holds the heroes
constexpr Part kSoldiers{"units"};
constexpr Part kEquipment{"equipments"};
constexpr Part kArmour{"userArmour"};  // what he wears himself: "places" by key, and all "pieces"
constexpr Part kSpoils{"spoils"};      // chests that take time to open
constexpr Part kHeroFragments{"heroFragments"}, kSoldierFragments{"unitFragments"}, kItemFragments{"itemFragments"},
    kEquipmentFragments{"equipmentFragments"}, kArmourFragments{"armorFragments"};
constexpr Part kNewest{"newest"};  // the number of the last hero, soldier or piece that came. The client isn't told

// --- What runs for a while.
constexpr Part kBuffs{"buffs"};             // the shield, laws
constexpr Part kActivities{"activitys"};    // the week's event, what was bought for a month
constexpr Part kOffers{"rarities"};         // of the rare goods' merchant today
constexpr Part kBounties{"randomTaskVO"};   // the board of tasks
constexpr Part kLayouts{"buildingLineUp"};  // saved places of the buildings, by slot

// --- Who fights.
constexpr Part kAttackers{"attackLineup"}, kDefenders{"defenseLineup1"}, kArenaLineup{"arenaDefenseLineup"},
    kDrillLineup{"drillLineup"};

// --- What came of his battles.
constexpr Part kStages{"stages"};          // {id: {star, times}}: the most stars won, and the tries of today
constexpr Part kLevels{"pveLevelVO"};      // the same of levels
constexpr Part kExamined{"majiaMap"};      // stages of the reviewers' edition that he passed
constexpr Part kTower{"tower"};            // the highest floor of this week
constexpr Part kExpedition{"expedition"};  // cities passed today
constexpr Part kAffairs{"affairVO"};       // the town hall's affair of this week
constexpr Part kFinds{"explore"};          // of today: `uuid`, `event` (a row of PVE_LEVEL), `times`
constexpr Part kArena{"arena"};            // his rank, and the tries of today
constexpr Part kDrill{"drill"};            // the week's drill: season, points, opponent
constexpr Part kDrillTries{"arenaRank"};   // of today, and those that he bought
constexpr Part kReports{"reports"};        // the last raids on him

}  // namespace part

// What is kept of a player's city. A reference to a member stays valid when others come: there is room for all.
class KeptCity {
public:
  KeptCity() = default;
  KeptCity(JsonObject all);  // as text() has it
  KeptCity(const KeptCity& other) : KeptCity(other.told()) { secrets = other.secrets; }
  KeptCity(KeptCity&&) = default;
  KeptCity& operator=(KeptCity&&) = default;
  std::string text() const { return text(toldText()); }
  std::string text(std::string told) const;  // behind toldText()
  std::string toldText() const { return writeJson(told_); }

  Json& operator[](Part part) { return told_.get_object()[part.name]; }
  const Json& at(Part part) const { return told().at(part.name); }
  const Json* find(Part part) const { return told().if_contains(part.name); }
  void erase(Part part) { told_.get_object().erase(part.name); }
  const JsonObject& told() const { return told_.get_object(); }  // all but the secrets

  Secrets secrets;

private:
  Json told_ = JsonObject();
};

inline int32_t number(const KeptCity& city, Part part) { return number(city.told(), part.name); }
inline JsonArray& listIn(KeptCity& city, Part part) {
  Json& list = city[part];
  return list.is_array() ? list.get_array() : list.emplace_array();
}
inline JsonObject& groupIn(KeptCity& city, Part part) {
  Json& group = city[part];
  return group.is_object() ? group.get_object() : group.emplace_object();
}

}  // namespace Ostra
