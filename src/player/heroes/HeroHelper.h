#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "heroes/HeroData.h"
#include "values/Json.h"

namespace Ostra {

struct Equipment_resonateTableItem;

// The mastery experience that a hero gained in a fight.
struct MasteryExperienceGain {
  // `levels`: sum of all mastery levels before the fight, plus the levels that the hero's saved experience can buy.
  // `before`: the rest of this experience. `needed`: experience for the next level of the lowest mastery. If no mastery
  // can rise, all values are 0.
  int32_t gained = 0, before = 0, needed = 0, levels = 0;
};

// Rules for heroes, such as the conditions for a new level, the resonance of equipment, and combat power.
class HeroHelper {
public:
  using Masteries = OrderedMap<std::string, MasteryVO>;
  using Equipments = std::span<const std::shared_ptr<EquipmentModel>>;  // empty slots are null

  static bool CanHeroSoliderUplevel(const SoldierModel& soldier);

  static bool IsUnlockHeroMastery(const std::shared_ptr<HeroData>& hero);
  static bool IsFullHeroMastery(const HeroData& hero, int32_t level);
  static bool HasHeroMasteryUplevelNeedCost(std::string_view masteryListID);
  static bool CanHeroMasteryUplevel(const std::shared_ptr<HeroData>& hero, const std::string& masteryListID);
  // Returns how many masteries have at least this level.
  static int32_t GetEnoughMasteryNum(const Masteries& masteries, int32_t level);
  // Returns the level of the resonance of all masteries; 0: no resonance.
  static int32_t GetActiveMasteryGongmingLevel(const Masteries& masteries);
  // Returns the id of the row for the resonance of all masteries; empty: no resonance.
  static std::string GetActiveMasteryGongmingListID(const Masteries& masteries);

  // Gives the hero mastery experience, unless its level is too low for masteries.
  static MasteryExperienceGain Learn(HeroData& hero, int32_t experience);

  // Returns the id of the row of the breakthrough; empty: no breakthrough.
  static std::string GetHeroTupoListID(int32_t quality, int32_t tupoCount);

  static int32_t GetHeroBattleValue(const HeroData& hero, BattleLineupType type);

  // Groups the worn equipment by resonance group.
  static OrderedMap<std::string, std::vector<std::shared_ptr<EquipmentModel>>> GetSameGroupEquip(Equipments equipments);
  static std::vector<const Equipment_resonateTableItem*> GetSameGroupResonateID(std::string_view group);
  static std::vector<const Equipment_resonateTableItem*> GetMeetResoance(Equipments equipments);
  // Returns the bonus of the worn equipment's resonances for a stat, such as "5%". Empty: no bonus.
  static std::string GetEquipResonanceProperty(std::string_view attrName, Equipments equipments);

  // Creates the heroes that are among the rewards, at level 1 and marked as new. Ignores soldiers, although the name
  // mentions them. The caller must add the heroes to PlayerHeroData.
  static std::vector<std::shared_ptr<HeroData>> AddHeroAndSoldier(const Json& rewards);
};

namespace GameUtility {

// Sorts heroes in lists: first those in the attack lineup, then by quality, career, level and stars. Returns a negative
// number if `a` comes before `b`.
int32_t SortHeroList(const HeroData& a, const HeroData& b);

}  // namespace GameUtility

}  // namespace Ostra
