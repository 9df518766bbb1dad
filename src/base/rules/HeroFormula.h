#pragma once

#include <array>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "rules/HeroStats.h"
#include "rules/Heroes.h"

namespace Ostra {

struct EquipmentTableItem;
struct Equipment_resonateTableItem;
struct MasteryGongmingTableItem;
struct unitTableItem;

// A stat or a bonus on it. It consists of an absolute value, and of a rate by which the stat's total rises.
struct HeroPropertyData {
  float PropertyValue = 0, PropertyValueRate = 0;  // rate 0.1: 10 % more

  friend HeroPropertyData operator+(const HeroPropertyData& a, const HeroPropertyData& b) {
    return {a.PropertyValue + b.PropertyValue, a.PropertyValueRate + b.PropertyValueRate};
  }
  friend HeroPropertyData operator-(const HeroPropertyData& a, const HeroPropertyData& b) {
    return {a.PropertyValue - b.PropertyValue, a.PropertyValueRate - b.PropertyValueRate};
  }
  std::string ToString() const;
};

// The values of all stats of a hero. Bonuses on unknown stats are ignored.
class HeroPropertyDic {
public:
  HeroPropertyData& operator[](size_t stat) { return entries_[stat]; }
  const HeroPropertyData& operator[](size_t stat) const { return entries_[stat]; }
  const HeroPropertyData& operator[](std::string_view name) const;  // zeros for an unknown stat

  void add(size_t stat, float value, float rate) {
    entries_[stat].PropertyValue += value;
    entries_[stat].PropertyValueRate += rate;
  }
  void add(std::string_view name, float value, float rate);

  // Called by scripts.
  HeroPropertyData Get(const std::string& name) const { return (*this)[name]; }
  void Add(const std::string& name, float value, float rate) { add(name, value, rate); }

private:
  std::array<HeroPropertyData, kHeroStats> entries_;
};

namespace rules {

// Soldiers, equipment and fates that strengthen a hero. The player's armour and artefact strengthen all heroes: the
// callers of HeroFormula add them.
struct HeroBonusSources {
  struct Soldier {
    const unitTableItem* kind = nullptr;
    std::vector<std::string_view> effects{};  // effects of the soldier's specialities; rows of the table Effect
  };
  struct EquipmentPiece {
    const EquipmentTableItem* kind = nullptr;
    int32_t level = 1, stars = 0;
    std::vector<std::string_view> effects{};
  };
  std::vector<Soldier> soldiers{};
  std::vector<EquipmentPiece> equipment{};
  std::vector<std::string_view> fates{};  // effects of the active fates, which are explained at kFates
};

// Fates are bonuses for certain combinations of heroes and equipment.
constexpr size_t kFates = 6;  // maximum number of fates of a hero
// Returns the lineups in which a condition of a fate is met, as a bit mask. The caller defines the meaning of the bits.
using MetIn = std::function<uint32_t(std::string_view kind, std::string_view id)>;
// Returns for each fate of a hero the lineups in which all conditions of the fate are met, as a bit mask. It is 0 if
// the hero needs more stars or awakenings.
std::array<uint32_t, kFates> fatesOf(const TableProvider& tables, const HeroProgress& hero, const MetIn& metIn);

// Returns the rows with the bonuses for groups of equipment. A group gives a bonus if all its pieces are worn. The
// piece with the fewest stars determines the row.
std::vector<const Equipment_resonateTableItem*> resonances(
    const TableProvider& tables, const std::vector<HeroBonusSources::EquipmentPiece>& equipment);

// Computes a hero's stats from the tables and the hero's progress. They consist of three parts:
//
//   base    the hero's row
//   add     level, awakening, stars, breakthroughs, soldiers, equipment, fates, fostering and masteries
//   after   potential, which isn't raised by percentages
class HeroFormula {
public:
  struct StatParts {
    HeroPropertyDic base, add, after;
  };

  explicit HeroFormula(const TableProvider& tables) : tables_(tables) {}

  StatParts statParts(const HeroProgress& hero, const HeroBonusSources& bonuses) const;
  HeroPropertyDic combined(const StatParts& parts) const;
  HeroPropertyDic stats(const HeroProgress& hero, const HeroBonusSources& bonuses) const {
    return combined(statParts(hero, bonuses));
  }

  HeroPropertyDic masteries(const std::map<std::string, int32_t>& levels) const;
  // Returns the bonus of a row of the table MasteryGongming. A hero gets only the bonus of the highest row whose level
  // all its masteries have reached.
  static HeroPropertyDic resonance(const MasteryGongmingTableItem& row);

private:
  void addLevel(HeroPropertyDic& to, const HeroProgress& hero) const;
  void addAwakening(HeroPropertyDic& to, const HeroProgress& hero) const;
  void addStars(HeroPropertyDic& to, const HeroProgress& hero) const;
  void addBreakthroughs(HeroPropertyDic& to, const HeroProgress& hero) const;
  void addSoldiers(HeroPropertyDic& to, const std::vector<HeroBonusSources::Soldier>& soldiers) const;
  void addEquipment(HeroPropertyDic& to, const std::vector<HeroBonusSources::EquipmentPiece>& equipment) const;
  void addFostering(HeroPropertyDic& to, const HeroProgress& hero) const;
  void addMasteries(HeroPropertyDic& to, const HeroProgress& hero) const;
  void addEffect(HeroPropertyDic& to, std::string_view effect) const;  // ignores an empty id
  float global(std::string_view name) const;

  const TableProvider& tables_;
};

}  // namespace rules
}  // namespace Ostra
