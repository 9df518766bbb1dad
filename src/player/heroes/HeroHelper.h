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

// What a hero learnt by a fight: how far his masteries had come, and how far it was to the next step.
struct MasteryGain {
  int32_t gained = 0, before = 0, needed = 0, levels = 0;  // needed 0: there is no next step
};

// The rules around a hero: what can be levelled now, what resonates, and what a hero is worth.
class HeroHelper {
public:
  using Masteries = OrderedMap<std::string, MasteryVO>;
  using Equipments = std::span<const std::shared_ptr<EquipmentModel>>;  // with empty slots

  static bool CanHeroSoliderUplevel(const SoldierModel& soldier);

  static bool IsUnlockHeroMastery(const std::shared_ptr<HeroData>& hero);
  static bool IsFullHeroMastery(const HeroData& hero, int32_t level);
  static bool HasHeroMasteryUplevelNeedCost(std::string_view masteryListID);
  static bool CanHeroMasteryUplevel(const std::shared_ptr<HeroData>& hero, const std::string& masteryListID);
  static int32_t GetEnoughMasteryNum(const Masteries& masteries, int32_t level);  // how many are at least there
  static int32_t GetActiveMasteryGongmingLevel(const Masteries& masteries);       // of their resonance; 0: none
  static std::string GetActiveMasteryGongmingListID(const Masteries& masteries);  // its row; empty: none

  static MasteryGain Learn(HeroData& hero, int32_t experience);

  static std::string GetHeroTupoListID(int32_t quality, int32_t tupoCount);  // the row of a breakthrough

  static int32_t GetHeroBattleValue(const HeroData& hero, BattleLineupType type);

  // What is worn, by what resonates together.
  static OrderedMap<std::string, std::vector<std::shared_ptr<EquipmentModel>>> GetSameGroupEquip(Equipments equipments);
  static std::vector<const Equipment_resonateTableItem*> GetSameGroupResonateID(std::string_view group);
  static std::vector<const Equipment_resonateTableItem*> GetMeetResoance(Equipments equipments);
  static std::string GetEquipResonanceProperty(std::string_view attrName, Equipments equipments);  // "5%"

  // The heroes among the rewards, new and at level 1.
  static std::vector<std::shared_ptr<HeroData>> AddHeroAndSoldier(const Json& rewards);
};

namespace GameUtility {

// In lists: who attacks first, then the better one. Negative when `a` comes before `b`.
int32_t SortHeroList(const HeroData& a, const HeroData& b);

}  // namespace GameUtility

}  // namespace Ostra
