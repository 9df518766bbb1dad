#include "heroes/HeroPropertyHelper.h"

#include <algorithm>
#include <unordered_map>

#include "core/EventHelper.h"
#include "core/Reflection.h"
#include "heroes/HeroHelper.h"
#include "heroes/SoldierModel.h"
#include "hotscript/HotScriptManager.h"
#include "state/EquipmentModel.h"
#include "tables/EffectTableItem.h"
#include "tables/EquipmentTableItem.h"
#include "tables/Equipment_resonateTableItem.h"
#include "tables/ExcelData.h"
#include "tables/ExcelDataHelper.h"
#include "tables/FosterSlotTableItem.h"
#include "tables/FosterStairTableItem.h"
#include "tables/Globals.h"
#include "tables/HeroAwakenTableItem.h"
#include "tables/HeroTupoTableItem.h"
#include "tables/MasteryGongmingTableItem.h"
#include "tables/MasteryTableItem.h"
#include "tables/SkillBasicTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra {

namespace {

constexpr size_t kDefence = 3, kTechnique = 4;
constexpr size_t kImmunities = 8;
static_assert(kHeroStatNames[kTechnique] == PropertyType::Technique &&
              kHeroStatNames[kHeroStats - kImmunities] == PropertyType::ImmuneStun);

template <class Row>
using Growing = StatColumns<Row, kGrowingStats>;

// The columns of a row that are called as the stats, each `times` over.
template <class Row, size_t Count, size_t First>
void addValues(HeroPropertyDic& to, const Row& row, const StatColumns<Row, Count, First>& columns, float times = 1) {
  for (size_t stat = First; stat < First + Count; ++stat) to.add(stat, times * columns(row, stat), 0);
}

// Awakening and resonance raise all stats, and the growing ones by a rate too.
template <class Row>
void addValuesAndRates(HeroPropertyDic& to, const Row& row) {
  static const StatColumns<Row> values;
  static const Growing<Row> rates("", "Rate");
  for (size_t stat = 0; stat < kGrowingStats; ++stat) to.add(stat, 0, rates(row, stat));
  addValues(to, row, values);
}

// Stats that are partly made from another one, which comes before them.
struct Conversion {
  size_t to, from;
  std::string_view rate;
};
const std::array kConversions = {
    Conversion{heroStat(PropertyType::Crit), kTechnique, "TECHNIQUE_CRIT_RATE"},
    Conversion{heroStat(PropertyType::Tenacity), kDefence, "DEFENCE_TENACITY_RATE"},
    Conversion{heroStat(PropertyType::AttackPlus), kTechnique, "TECHNIQUE_ATTACKPLUS_RATE"},
    Conversion{heroStat(PropertyType::AttackDerate), kDefence, "DEFENCE_ATTACKDERATE_RATE"},
};

// The script module may have a rule of its own: it gets the three stages and may change them.
struct ModuleRule {
  std::weak_ptr<Domain> domain;
  HotObject method;

  static const HotObject& find() {
    ModuleRule& rule = service<ModuleRule>();
    const std::shared_ptr<Domain>& domain = HotScriptManager::Instance().appdomain();
    if (rule.domain.lock() != domain) {
      const HotObject type =
          domain ? domain->type("HotScript.GameModule.HeroProperty.HotScriptHeroPropertyHelper") : HotObject();
      rule = {domain, type ? domain->method(type, "FillHeroProperty", 7) : HotObject()};
    }
    return rule.method;
  }
};

void letModuleChange(const HeroProgress& hero, HeroPropertyDic& base, HeroPropertyDic& add, HeroPropertyDic& after) {
  const HotObject& rule = ModuleRule::find();
  if (!rule) return;
  const std::array stages = {&base, &add, &after};
  std::array<std::shared_ptr<HeroPropertyDic>, 3> given;
  for (size_t i = 0; i < 3; ++i) given[i] = std::make_shared<HeroPropertyDic>(*stages[i]);
  const std::array<Value, 7> arguments = {static_cast<int32_t>(hero.heroFromType), hero.heroGUID, hero.heroListID,
      hero.enemyHeroListID, given[0], given[1], given[2]};
  EventHelper::Do([&] {  // a fault of the module leaves the numbers as they are
    rule.domain().call(rule, arguments);
    for (size_t i = 0; i < 3; ++i) *stages[i] = *given[i];
  });
}

}  // namespace

std::string HeroPropertyData::ToString() const {
  return fmt::format("Value:{}|Rate:{}", numberText(PropertyValue), numberText(PropertyValueRate));
}

const HeroPropertyData& HeroPropertyDic::operator[](std::string_view name) const {
  static const HeroPropertyData none;
  const size_t stat = heroStat(name);
  return stat == kNoHeroStat ? none : entries_[stat];
}

void HeroPropertyDic::add(std::string_view name, float value, float rate) {
  if (const size_t stat = heroStat(name); stat != kNoHeroStat) add(stat, value, rate);
}

HeroProgress HeroProgress::of(const HeroData& hero) {
  return {
      .heroFromType = hero.From,
      .heroGUID = hero.GUID,
      .heroListID = hero.ListID,
      .enemyHeroListID = hero.From == HeroFromType::My ? std::string_view() : hero.EnemyHeroListID,
      .heroLevel = hero.Level,
      .awakenLevel = hero.AwakenCount,
      .heroStar = hero.Star,
      .tupoLevel = hero.tupoCount,
      .soldierModelList = hero.AddditionSoldier,
      .equipmentModelList = hero.EquipmentIds,
      .fosterStair = hero.fosterStair,
      .fosterSlot = &hero.fosterSlot,
      .masteryMap = &hero.masteryMap,
      .potentialMap = &hero.potentialMap,
  };
}

HeroPropertyDic HeroPropertyHelper::CalculationPropertyValue(const HeroProgress& hero) {
  const heroTableItem* const row = ExcelData::GetheroTableItem(hero.heroListID);
  if (!row) return {};
  HeroPropertyDic base, add, after;
  CalculationBasePropertyValue(base, *row);
  CalculationAddPropertyValue(add, *row, hero);
  if (hero.potentialMap) CalculationAfterPropertyValue(after, *hero.potentialMap);
  letModuleChange(hero, base, add, after);
  return CalculationPropertyValue(base, add, after);
}

HeroPropertyDic HeroPropertyHelper::CalculationPropertyValue(
    const HeroPropertyDic& base, const HeroPropertyDic& add, const HeroPropertyDic& after) {
  HeroPropertyDic result;
  for (size_t stat = 0; stat < kHeroStats; ++stat) {
    float value = base[stat].PropertyValue;
    for (const Conversion& conversion : kConversions)
      if (conversion.to == stat)
        if (const float made = result[conversion.from].PropertyValue * Globals::fraction(conversion.rate); made > 0)
          value += made;
    value += add[stat].PropertyValue;
    const float rate = base[stat].PropertyValueRate + add[stat].PropertyValueRate;
    value = value + rate * value;
    result[stat] = {value + after[stat].PropertyValue, after[stat].PropertyValueRate};
  }
  return result;
}

void HeroPropertyHelper::CalculationBasePropertyValue(HeroPropertyDic& dic, const heroTableItem& row) {
  static const StatColumns<heroTableItem> columns;
  addValues(dic, row, columns);
}

void HeroPropertyHelper::CalculationAddPropertyValue(
    HeroPropertyDic& dic, const heroTableItem& row, const HeroProgress& hero) {
  FillLevelAddProperty(dic, row, hero.heroLevel);
  FillAwakeAddProperty(dic, row, hero.awakenLevel);
  FillStarAddProperty(dic, row, hero.heroStar, hero.heroLevel);
  FillTupoAddProperty(dic, row, hero.tupoLevel);
  FillSoldierAddProperty(dic, hero.soldierModelList);
  FillEquipmentAddProperty(dic, hero.equipmentModelList);
  FillEquipmentResonanceAddProperty(dic, hero.equipmentModelList);
  FillHeroFateAddProperty(dic, row, hero.lineType, hero.fateStatuss);
  FillHeroFosterAddProperty(dic, row, hero.fosterStair, hero.fosterSlot);
  if (!hero.masteryMap) return;
  FillHeroMasteryAddProperty(dic, *hero.masteryMap, row.Quality, hero.tupoLevel);
  FillHeroMasteryGongmingAddProperty(dic, *hero.masteryMap);
}

void HeroPropertyHelper::CalculationAfterPropertyValue(
    HeroPropertyDic& dic, const OrderedMap<std::string, int32_t>& potentialMap) {
  for (const auto& [name, points] : potentialMap)
    dic.add(name, Globals::fraction("POTENTIAL_TO_" + name) * static_cast<float>(points), 0);
}

void HeroPropertyHelper::FillLevelAddProperty(HeroPropertyDic& dic, const heroTableItem& row, int32_t level) {
  static const Growing<heroTableItem> growth("", "Up");
  if (level >= 2) addValues(dic, row, growth, static_cast<float>(level - 1));
}

void HeroPropertyHelper::FillAwakeAddProperty(HeroPropertyDic& dic, const heroTableItem& row, int32_t awakenLevel) {
  if (awakenLevel < 1) return;
  const HeroAwakenTableItem* const awaken =
      ExcelData::GetHeroAwakenTableItem(fmt::format("HeroAwaken_{}_{}", row.AwakenTypeNum, awakenLevel));
  if (!awaken) return;
  addValuesAndRates(dic, *awaken);
  static const StatColumns<SkillBasicTableItem, kImmunities, kHeroStats - kImmunities> immunities;
  const std::string skill = SkillBasicHelper::GetSkillBasicTableListID(row.ExtraSkills, awaken->ExtraSkillsLevel);
  if (const SkillBasicTableItem* found = ExcelData::GetSkillBasicDic().find(skill)) addValues(dic, *found, immunities);
}

void HeroPropertyHelper::FillStarAddProperty(
    HeroPropertyDic& dic, const heroTableItem& row, int32_t star, int32_t level) {
  if (star < 1) return;
  static const Growing<heroTableItem> growth("", "Up_Advance");
  addValues(dic, row, growth, static_cast<float>(star * (level - 1)));
  for (int32_t i = 0; i < std::min(star, row.AdvancedEffCount()); ++i) {
    const TableText& id = row.GetAdvancedEffByIndex(i);
    const EffectTableItem* const effect = id.empty() ? nullptr : ExcelData::GetEffectTableItem(id);
    if (!effect) continue;
    for (size_t stat = 0; stat < kGrowingStats; ++stat)  // by place: these say neither stat nor formula
      dic.add(stat, effect->GetValueByIndex(static_cast<int32_t>(stat)), 0);
  }
}

void HeroPropertyHelper::FillTupoAddProperty(HeroPropertyDic& dic, const heroTableItem& row, int32_t tupoCount) {
  if (tupoCount < 1) return;
  static const Growing<heroTableItem> growth("", "_Tupo");
  addValues(dic, row, growth, static_cast<float>(tupoCount));
  for (int32_t i = 0; i < std::min(tupoCount, row.TupoEffCount()); ++i)
    FillPropertyByEffect(dic, row.GetTupoEffByIndex(i));
}

void HeroPropertyHelper::FillSoldierAddProperty(
    HeroPropertyDic& dic, std::span<const std::shared_ptr<SoldierModel>> soldiers) {
  static const StatColumns<unitTableItem> columns;
  for (const auto& soldier : soldiers) {
    if (!soldier || !soldier->tableSoldier) continue;
    addValues(dic, *soldier->tableSoldier, columns);
    for (const auto& [id, special] : soldier->SoldierSpecialDic) FillPropertyByEffect(dic, special.SpecialEffect);
  }
}

void HeroPropertyHelper::FillEquipmentAddProperty(
    HeroPropertyDic& dic, std::span<const std::shared_ptr<EquipmentModel>> equipments) {
  static const Growing<EquipmentTableItem> values, growth("", "LevelUP");
  for (const auto& equipment : equipments) {
    if (!equipment || !equipment->tableEquipment) continue;
    const EquipmentTableItem& row = *equipment->tableEquipment;
    const float levels = static_cast<float>(equipment->levels - 1);
    for (size_t stat = 0; stat < kGrowingStats; ++stat)
      dic.add(stat, values(row, stat) + growth(row, stat) * levels, 0);
    for (int32_t i = 0; i < std::min(equipment->star, row.AdvancedCount()); ++i)
      FillPropertyByEffect(dic, row.GetAdvancedByIndex(i));
    for (const auto& [id, special] : equipment->EquipmentSpecialDic) FillPropertyByEffect(dic, special.SpecialEffect);
  }
}

void HeroPropertyHelper::FillEquipmentResonanceAddProperty(
    HeroPropertyDic& dic, std::span<const std::shared_ptr<EquipmentModel>> equipments) {
  for (const Equipment_resonateTableItem* row : HeroHelper::GetMeetResoance(equipments))
    FillPropertyByEffect(dic, row->EffectID);
}

void HeroPropertyHelper::FillHeroFateAddProperty(HeroPropertyDic& dic, const heroTableItem& row,
    BattleLineupType lineType, std::span<const BattleLineupType> fateStatuss) {
  const size_t count = std::min(fateStatuss.size(), static_cast<size_t>(row.FateEffCount()));
  for (size_t i = 0; i < count; ++i)
    if (EnumFlagsHelper::HasFlag(fateStatuss[i], lineType))
      FillPropertyByEffect(dic, row.GetFateEffByIndex(static_cast<int32_t>(i)));
}

void HeroPropertyHelper::FillHeroFosterAddProperty(
    HeroPropertyDic& dic, const heroTableItem& row, int32_t stair, const OrderedMap<std::string, bool>* slots) {
  static const Growing<FosterStairTableItem> ofStair;
  static const Growing<FosterSlotTableItem> ofSlot;
  HeroPropertyDic sums;
  if (stair >= 1)
    if (const auto* found =
            ExcelData::GetFosterStairTableItem(fmt::format("FosterStair_{}_{}", row.FosterTypeNum, stair)))
      addValues(sums, *found, ofStair);
  for (const char* const slot : {"1", "2", "3", "4", "5"}) {
    const bool* const isFilled = slots ? slots->find(slot) : nullptr;
    if (!isFilled || !*isFilled) continue;
    if (const auto* found =
            ExcelData::GetFosterSlotTableItem(fmt::format("FosterSlot_{}_{}_{}", row.FosterTypeNum, stair, slot)))
      addValues(sums, *found, ofSlot);
  }
  AddPropertyValue(dic, sums);
}

void HeroPropertyHelper::FillHeroMasteryAddProperty(
    HeroPropertyDic& dic, const OrderedMap<std::string, MasteryVO>& masteryMap, int32_t quality, int32_t tupoCount) {
  const HeroTupoTableItem* const tupo =
      ExcelData::GetHeroTupoDic().find(HeroHelper::GetHeroTupoListID(quality, tupoCount));
  const float factor = tupo ? 1 + tupo->MasteryUpRate : 1;
  const HeroPropertyDic raw = rawMasteries(masteryMap);
  for (size_t stat = 0; stat < kGrowingStats; ++stat) dic.add(stat, factor * raw[stat].PropertyValue, 0);
}

void HeroPropertyHelper::FillHeroMasteryGongmingAddProperty(
    HeroPropertyDic& dic, const OrderedMap<std::string, MasteryVO>& masteryMap) {
  const std::string id = HeroHelper::GetActiveMasteryGongmingListID(masteryMap);
  if (const MasteryGongmingTableItem* row = ExcelData::GetMasteryGongmingDic().find(id)) addValuesAndRates(dic, *row);
}

void HeroPropertyHelper::FillPropertyByEffect(HeroPropertyDic& dic, std::string_view effectListID) {
  const EffectTableItem* const effect = effectListID.empty() ? nullptr : ExcelData::GetEffectTableItem(effectListID);
  if (!effect) return;
  for (int32_t i = 0; i < effect->AttIdCount() && !effect->GetAttIdByIndex(i).empty(); ++i) {
    const float value = effect->GetValueByIndex(i);
    const TableText& formula = effect->GetFormulaByIndex(i);
    if (formula == PropertyHelper::EFFECT_FORMULA_TYPE_ADD)
      dic.add(effect->GetAttIdByIndex(i), value, 0);
    else if (formula == PropertyHelper::EFFECT_FORMULA_TYPE_RATE)
      dic.add(effect->GetAttIdByIndex(i), 0, value);
  }
}

float HeroPropertyHelper::AddedPropertyValue(HeroPropertyDic& dic, std::string_view name, float value, float rate) {
  dic.add(name, value, rate);
  return GetPropertyValue(dic, name);
}

HeroPropertyDic& HeroPropertyHelper::AddPropertyValue(HeroPropertyDic& to, const HeroPropertyDic& from) {
  for (size_t stat = 0; stat < kHeroStats; ++stat) to[stat] = to[stat] + from[stat];
  return to;
}

float HeroPropertyHelper::GetMasteryBasicPropertyValue(
    const OrderedMap<std::string, MasteryVO>& masteryMap, std::string_view name) {
  return GetPropertyValue(rawMasteries(masteryMap), name);
}

HeroPropertyDic HeroPropertyHelper::rawMasteries(const OrderedMap<std::string, MasteryVO>& masteryMap) {
  static const Growing<MasteryTableItem> columns;
  HeroPropertyDic raw;
  for (const auto& [id, mastery] : masteryMap)
    if (const MasteryTableItem* row = mastery.level ? ExcelData::GetMasteryTableItem(id) : nullptr)
      addValues(raw, *row, columns, static_cast<float>(mastery.level));
  return raw;
}

const HeroPropertyDic* HeroPropertyHelper::GetMasteryGongmingAdjacentLevelAddProperty(int32_t level) {
  // By row: tables that are loaded anew have new ones.
  using Steps = std::unordered_map<const MasteryGongmingTableItem*, HeroPropertyDic>;
  const auto rowOf = [](int32_t of, int32_t offset) {
    return ExcelData::GetMasteryGongmingDic().find(
        ExcelDataHelper::GetMasteryGongmingListIDByMasteryGongmingLevelAndOffset(of, offset));
  };
  const MasteryGongmingTableItem* const row = rowOf(level, 0);
  if (!row) return nullptr;
  const auto [made, isNew] = service<Steps>().try_emplace(row);
  if (!isNew) return &made->second;
  addValuesAndRates(made->second, *row);
  if (const MasteryGongmingTableItem* before = rowOf(level, -1)) {
    HeroPropertyDic less;
    addValuesAndRates(less, *before);
    for (size_t stat = 0; stat < kHeroStats; ++stat) made->second[stat] = made->second[stat] - less[stat];
  }
  return &made->second;
}

const Described<HeroPropertyData> kHeroPropertyData =
    Members<&HeroPropertyData::PropertyValue, &HeroPropertyData::PropertyValueRate, &HeroPropertyData::ToString>{};

const Described<HeroPropertyDic> kHeroPropertyDic = Members<&HeroPropertyDic::Get, &HeroPropertyDic::Add>{};

const Described<HeroPropertyHelper> kHeroPropertyHelper = {
    {"HeroPropertyTypes", +[] { return std::vector<std::string>(kHeroStatNames.begin(), kHeroStatNames.end()); }},
    Members<&HeroPropertyHelper::GetMasteryAddPropertyValue>{},
    {"GetMasteryBasicPropertyValue",
        +[](OrderedMap<std::string, MasteryVO> masteries, std::string name) {
          return HeroPropertyHelper::GetMasteryBasicPropertyValue(masteries, name);
        }},
    {"GetMasteryGongmingAdjacentLevelAddProperty",
        +[](int32_t level) {
          const HeroPropertyDic* const found = HeroPropertyHelper::GetMasteryGongmingAdjacentLevelAddProperty(level);
          return found ? std::make_shared<HeroPropertyDic>(*found) : nullptr;
        }},
};

}  // namespace Ostra
