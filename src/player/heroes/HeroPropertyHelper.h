#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "heroes/HeroData.h"
#include "heroes/HeroStats.h"

namespace Ostra {

// A stat's value, or what something adds to it: so much, and a rate of the whole.
struct HeroPropertyData {
  float PropertyValue = 0, PropertyValueRate = 0;  // 0.1: a tenth more

  friend HeroPropertyData operator+(const HeroPropertyData& a, const HeroPropertyData& b) {
    return {a.PropertyValue + b.PropertyValue, a.PropertyValueRate + b.PropertyValueRate};
  }
  friend HeroPropertyData operator-(const HeroPropertyData& a, const HeroPropertyData& b) {
    return {a.PropertyValue - b.PropertyValue, a.PropertyValueRate - b.PropertyValueRate};
  }
  std::string ToString() const;
};

// One of these for each stat of a hero. What is added to any other name is dropped.
class HeroPropertyDic {
public:
  HeroPropertyData& operator[](size_t stat) { return entries_[stat]; }
  const HeroPropertyData& operator[](size_t stat) const { return entries_[stat]; }
  const HeroPropertyData& operator[](std::string_view name) const;  // zeros for an unknown one

  void add(size_t stat, float value, float rate) {
    entries_[stat].PropertyValue += value;
    entries_[stat].PropertyValueRate += rate;
  }
  void add(std::string_view name, float value, float rate);

  // For scripts.
  HeroPropertyData Get(const std::string& name) const { return (*this)[name]; }
  void Add(const std::string& name, float value, float rate) { add(name, value, rate); }

private:
  std::array<HeroPropertyData, kHeroStats> entries_;
};

// What a hero's statistics come from. Fates count by lineup: none when they are left out.
struct HeroProgress {
  static HeroProgress of(const HeroData& hero);  // as it stands, without its fates

  HeroFromType heroFromType = {};
  int64_t heroGUID = 0;
  std::string_view heroListID, enemyHeroListID;
  int32_t heroLevel = 1, awakenLevel = 0, heroStar = 0, tupoLevel = 0;
  std::span<const std::shared_ptr<SoldierModel>> soldierModelList;      // with empty slots
  std::span<const std::shared_ptr<EquipmentModel>> equipmentModelList;  // too
  BattleLineupType lineType = BattleLineupType::NoLineup;
  std::span<const BattleLineupType> fateStatuss;
  int32_t fosterStair = 0;
  const OrderedMap<std::string, bool>* fosterSlot = nullptr;
  const OrderedMap<std::string, MasteryVO>* masteryMap = nullptr;
  const OrderedMap<std::string, int32_t>* potentialMap = nullptr;
};

// The formula of heroes: from the rows of the tables and a hero's progress to its statistics, in three stages.
//
//   base    what the hero's row says
//   add     level, awakening, stars, breakthroughs, soldiers, equipment, fates, fostering and masteries
//   after   potential, which no rate multiplies
class HeroPropertyHelper {
public:
  static std::span<const std::string_view> HeroPropertyTypes() { return kHeroStatNames; }

  // All zeros, and reported, when the hero has no row.
  static HeroPropertyDic CalculationPropertyValue(const HeroProgress& hero);
  static HeroPropertyDic CalculationPropertyValue(
      const HeroPropertyDic& base, const HeroPropertyDic& add, const HeroPropertyDic& after);

  static void CalculationBasePropertyValue(HeroPropertyDic& dic, const heroTableItem& row);
  static void CalculationAddPropertyValue(HeroPropertyDic& dic, const heroTableItem& row, const HeroProgress& hero);
  static void CalculationAfterPropertyValue(HeroPropertyDic& dic, const OrderedMap<std::string, int32_t>& potentialMap);

  static void FillLevelAddProperty(HeroPropertyDic& dic, const heroTableItem& row, int32_t level);
  static void FillAwakeAddProperty(HeroPropertyDic& dic, const heroTableItem& row, int32_t awakenLevel);
  static void FillStarAddProperty(HeroPropertyDic& dic, const heroTableItem& row, int32_t star, int32_t level);
  static void FillTupoAddProperty(HeroPropertyDic& dic, const heroTableItem& row, int32_t tupoCount);
  static void FillSoldierAddProperty(HeroPropertyDic& dic, std::span<const std::shared_ptr<SoldierModel>> soldiers);
  static void FillEquipmentAddProperty(
      HeroPropertyDic& dic, std::span<const std::shared_ptr<EquipmentModel>> equipments);
  static void FillEquipmentResonanceAddProperty(
      HeroPropertyDic& dic, std::span<const std::shared_ptr<EquipmentModel>> equipments);
  static void FillHeroFateAddProperty(HeroPropertyDic& dic, const heroTableItem& row, BattleLineupType lineType,
      std::span<const BattleLineupType> fateStatuss);
  static void FillHeroFosterAddProperty(
      HeroPropertyDic& dic, const heroTableItem& row, int32_t stair, const OrderedMap<std::string, bool>* slots);
  static void FillHeroMasteryAddProperty(
      HeroPropertyDic& dic, const OrderedMap<std::string, MasteryVO>& masteryMap, int32_t quality, int32_t tupoCount);
  static void FillHeroMasteryGongmingAddProperty(
      HeroPropertyDic& dic, const OrderedMap<std::string, MasteryVO>& masteryMap);
  static void FillPropertyByEffect(HeroPropertyDic& dic, std::string_view effectListID);

  static void AddPropertyValue(HeroPropertyDic& dic, std::string_view name, float value, float rate) {
    dic.add(name, value, rate);
  }
  static float AddedPropertyValue(HeroPropertyDic& dic, std::string_view name, float value, float rate);
  static HeroPropertyDic& AddPropertyValue(HeroPropertyDic& to, const HeroPropertyDic& from);
  static float GetPropertyValue(const HeroPropertyDic& dic, std::string_view name) { return dic[name].PropertyValue; }

  static float GetMasteryAddPropertyValue(float baseValue, int32_t level) {
    return static_cast<float>(level) * baseValue;
  }
  // What all masteries together give to one of the five stats that grow; 0 for any other.
  static float GetMasteryBasicPropertyValue(
      const OrderedMap<std::string, MasteryVO>& masteryMap, std::string_view name);
  // What a level of resonance gives beyond the one before it. None when there is no such level.
  static const HeroPropertyDic* GetMasteryGongmingAdjacentLevelAddProperty(int32_t level);

private:
  static HeroPropertyDic rawMasteries(const OrderedMap<std::string, MasteryVO>& masteryMap);
};

}  // namespace Ostra
