#include "rules/HeroFormula.h"

#include <algorithm>
#include <limits>
#include <ranges>

#include "core/Reflection.h"
#include "tables/EffectTableItem.h"
#include "tables/EquipmentTableItem.h"
#include "tables/Equipment_resonateTableItem.h"
#include "tables/ExcelDataHelper.h"
#include "tables/FosterSlotTableItem.h"
#include "tables/FosterStairTableItem.h"
#include "tables/HeroAwakenTableItem.h"
#include "tables/HeroTupoTableItem.h"
#include "tables/MasteryGongmingTableItem.h"
#include "tables/MasteryTableItem.h"
#include "tables/SkillBasicTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/hero_fateTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra {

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

namespace rules {

namespace {

constexpr size_t kDefence = 3, kTechnique = 4;
constexpr size_t kImmunities = 8;
static_assert(kHeroStatNames[kTechnique] == PropertyType::Technique &&
              kHeroStatNames[kHeroStats - kImmunities] == PropertyType::ImmuneStun);

template <class Row>
using Growing = StatColumns<Row, kGrowingStats>;

// Adds the values of a table row to the stats, multiplied by `times`.
template <class Row, size_t Count, size_t First>
void addValues(HeroPropertyDic& to, const Row& row, const StatColumns<Row, Count, First>& columns, float times = 1) {
  for (size_t stat = First; stat < First + Count; ++stat) to.add(stat, times * columns(row, stat), 0);
}

// Adds a row that has a value for each stat, and also a rate for each stat that grows with the hero's level.
// Awakenings and mastery resonance have such rows.
template <class Row>
void addValuesAndRates(HeroPropertyDic& to, const Row& row) {
  static const StatColumns<Row> values;
  static const Growing<Row> rates("", "Rate");
  for (size_t stat = 0; stat < kGrowingStats; ++stat) to.add(stat, 0, rates(row, stat));
  addValues(to, row, values);
}

// A stat that is partly derived from another one. `from` must come before `to` in kHeroStatNames, because combined()
// computes the stats in that order.
struct DerivedStat {
  size_t to, from;
  std::string_view rate;
};
const std::array kDerivedStats = {
    DerivedStat{heroStat(PropertyType::Crit), kTechnique, "TECHNIQUE_CRIT_RATE"},
    DerivedStat{heroStat(PropertyType::Tenacity), kDefence, "DEFENCE_TENACITY_RATE"},
    DerivedStat{heroStat(PropertyType::AttackPlus), kTechnique, "TECHNIQUE_ATTACKPLUS_RATE"},
    DerivedStat{heroStat(PropertyType::AttackDerate), kDefence, "DEFENCE_ATTACKDERATE_RATE"},
};

}  // namespace

std::array<uint32_t, kFates> fatesOf(const TableProvider& tables, const HeroProgress& hero, const MetIn& metIn) {
  static_assert(heroTableItem::FateCount() <= kFates);
  std::array<uint32_t, kFates> result{};
  for (int32_t i = 0; i < hero.kind->FateCount() && !hero.kind->GetFateByIndex(i).empty(); ++i) {
    const hero_fateTableItem* const fate = tables.row<hero_fateTableItem>(hero.kind->GetFateByIndex(i));
    if (!fate || hero.stars < fate->HeroAdvanceLevel || hero.awakenings < fate->HeroStrengthenLevel) continue;
    uint32_t& holds = result[static_cast<size_t>(i)] = ~0u;
    for (int32_t c = 0; c < fate->ConditionTypeCount() && !fate->GetConditionTypeByIndex(c).empty(); ++c)
      holds &= metIn(fate->GetConditionTypeByIndex(c), fate->GetConditionByIndex(c));
  }
  return result;
}

std::vector<const Equipment_resonateTableItem*> resonances(
    const TableProvider& tables, const std::vector<HeroBonusSources::EquipmentPiece>& equipment) {
  struct WornEquipmentSet {
    std::string_view group;
    size_t pieces = 0;
    int32_t stars = std::numeric_limits<int32_t>::max();  // lowest star level of the pieces in one equipment set
  };
  std::vector<WornEquipmentSet> groups;
  for (const HeroBonusSources::EquipmentPiece& piece : equipment) {
    const std::string_view group = piece.kind->ResonatGroupID;
    auto worn = std::ranges::find(groups, group, &WornEquipmentSet::group);
    if (worn == groups.end()) worn = groups.insert(worn, {group});
    ++worn->pieces;
    worn->stars = std::min(worn->stars, piece.stars);
  }

  std::vector<const Equipment_resonateTableItem*> bonuses;
  for (const WornEquipmentSet& worn : groups) {
    const Equipment_resonateTableItem *first = nullptr, *best = nullptr;
    for (const Equipment_resonateTableItem& row : tables.get<Equipment_resonateTableItem>()) {
      if (row.GroupID != worn.group) continue;
      if (!first) first = &row;
      if (row.EquResonateStar <= worn.stars) best = &row;  // the last matching row counts
    }
    size_t needed = 0;
    for (int32_t i = 0; first && i < Equipment_resonateTableItem::ConditionCount(); ++i)
      if (!first->GetConditionByIndex(i).empty()) ++needed;
    if (best && worn.pieces == needed) bonuses.push_back(best);
  }
  return bonuses;
}

HeroFormula::StatParts HeroFormula::statParts(const HeroProgress& hero, const HeroBonusSources& bonuses) const {
  static const StatColumns<heroTableItem> columns;
  StatParts parts;
  addValues(parts.base, *hero.kind, columns);
  addLevel(parts.add, hero);
  addAwakening(parts.add, hero);
  addStars(parts.add, hero);
  addBreakthroughs(parts.add, hero);
  addSoldiers(parts.add, bonuses.soldiers);
  addEquipment(parts.add, bonuses.equipment);
  for (const std::string_view fate : bonuses.fates) addEffect(parts.add, fate);
  addFostering(parts.add, hero);
  addMasteries(parts.add, hero);
  for (const auto& [name, points] : hero.potential)
    parts.after.add(name, global("POTENTIAL_TO_" + name) * static_cast<float>(points), 0);
  return parts;
}

HeroPropertyDic HeroFormula::combined(const StatParts& parts) const {
  HeroPropertyDic result;
  for (size_t stat = 0; stat < kHeroStats; ++stat) {
    const HeroPropertyData &base = parts.base[stat], &add = parts.add[stat], &after = parts.after[stat];
    float value = base.PropertyValue;
    for (const DerivedStat& derived : kDerivedStats)
      if (derived.to == stat)
        if (const float made = result[derived.from].PropertyValue * global(derived.rate); made > 0) value += made;
    value += add.PropertyValue;
    value = value + (base.PropertyValueRate + add.PropertyValueRate) * value;
    result[stat] = {value + after.PropertyValue, after.PropertyValueRate};
  }
  return result;
}

void HeroFormula::addLevel(HeroPropertyDic& to, const HeroProgress& hero) const {
  static const Growing<heroTableItem> growth("", "Up");
  if (hero.level >= 2) addValues(to, *hero.kind, growth, static_cast<float>(hero.level - 1));
}

void HeroFormula::addAwakening(HeroPropertyDic& to, const HeroProgress& hero) const {
  if (hero.awakenings < 1) return;
  const HeroAwakenTableItem* const awaken =
      tables_.row<HeroAwakenTableItem>(fmt::format("HeroAwaken_{}_{}", hero.kind->AwakenTypeNum, hero.awakenings));
  if (!awaken) return;
  addValuesAndRates(to, *awaken);
  static const StatColumns<SkillBasicTableItem, kImmunities, kHeroStats - kImmunities> immunities;
  const std::string skill =
      SkillBasicHelper::GetSkillBasicTableListID(hero.kind->ExtraSkills, awaken->ExtraSkillsLevel);
  if (const SkillBasicTableItem* found = tables_.get<SkillBasicTableItem>().find(skill))
    addValues(to, *found, immunities);
}

void HeroFormula::addStars(HeroPropertyDic& to, const HeroProgress& hero) const {
  if (hero.stars < 1) return;
  static const Growing<heroTableItem> growth("", "Up_Advance");
  addValues(to, *hero.kind, growth, static_cast<float>(hero.stars * (hero.level - 1)));
  for (int32_t i = 0; i < std::min(hero.stars, hero.kind->AdvancedEffCount()); ++i) {
    const TableText& id = hero.kind->GetAdvancedEffByIndex(i);
    const EffectTableItem* const effect = id.empty() ? nullptr : tables_.row<EffectTableItem>(id);
    if (!effect) continue;
    for (size_t stat = 0; stat < kGrowingStats; ++stat)  // the position of a value in the row determines its stat
      to.add(stat, effect->GetValueByIndex(static_cast<int32_t>(stat)), 0);
  }
}

void HeroFormula::addBreakthroughs(HeroPropertyDic& to, const HeroProgress& hero) const {
  if (hero.breakthroughs < 1) return;
  static const Growing<heroTableItem> growth("", "_Tupo");
  addValues(to, *hero.kind, growth, static_cast<float>(hero.breakthroughs));
  for (int32_t i = 0; i < std::min(hero.breakthroughs, hero.kind->TupoEffCount()); ++i)
    addEffect(to, hero.kind->GetTupoEffByIndex(i));
}

void HeroFormula::addSoldiers(HeroPropertyDic& to, const std::vector<HeroBonusSources::Soldier>& soldiers) const {
  static const StatColumns<unitTableItem> columns;
  for (const HeroBonusSources::Soldier& soldier : soldiers) {
    addValues(to, *soldier.kind, columns);
    for (const std::string_view effect : soldier.effects) addEffect(to, effect);
  }
}

void HeroFormula::addEquipment(
    HeroPropertyDic& to, const std::vector<HeroBonusSources::EquipmentPiece>& equipment) const {
  static const Growing<EquipmentTableItem> values, growth("", "LevelUP");
  for (const HeroBonusSources::EquipmentPiece& piece : equipment) {
    const EquipmentTableItem& kind = *piece.kind;
    for (size_t stat = 0; stat < kGrowingStats; ++stat)
      to.add(stat, values(kind, stat) + growth(kind, stat) * static_cast<float>(piece.level - 1), 0);
    for (int32_t i = 0; i < std::min(piece.stars, kind.AdvancedCount()); ++i) addEffect(to, kind.GetAdvancedByIndex(i));
    for (const std::string_view effect : piece.effects) addEffect(to, effect);
  }
  for (const Equipment_resonateTableItem* row : resonances(tables_, equipment)) addEffect(to, row->EffectID);
}

void HeroFormula::addFostering(HeroPropertyDic& to, const HeroProgress& hero) const {
  static const Growing<FosterStairTableItem> ofStair;
  static const Growing<FosterSlotTableItem> ofSlot;
  HeroPropertyDic sums;
  if (hero.fosterStair >= 1)
    if (const auto* found = tables_.row<FosterStairTableItem>(
            fmt::format("FosterStair_{}_{}", hero.kind->FosterTypeNum, hero.fosterStair)))
      addValues(sums, *found, ofStair);
  for (const std::string_view slot : {"1", "2", "3", "4", "5"}) {
    if (!hero.fostered.contains(std::string(slot))) continue;
    if (const auto* found = tables_.row<FosterSlotTableItem>(
            fmt::format("FosterSlot_{}_{}_{}", hero.kind->FosterTypeNum, hero.fosterStair, slot)))
      addValues(sums, *found, ofSlot);
  }
  for (size_t stat = 0; stat < kGrowingStats; ++stat) to.add(stat, sums[stat].PropertyValue, 0);
}

void HeroFormula::addMasteries(HeroPropertyDic& to, const HeroProgress& hero) const {
  const HeroTupoTableItem* const breakthrough =
      hero.breakthroughs < 1
          ? nullptr
          : tables_.get<HeroTupoTableItem>().find(std::to_string(hero.kind->Quality * 10 + hero.breakthroughs));
  const float factor = breakthrough ? 1 + breakthrough->MasteryUpRate : 1;
  const HeroPropertyDic raw = masteries(hero.masteries);
  for (size_t stat = 0; stat < kGrowingStats; ++stat) to.add(stat, factor * raw[stat].PropertyValue, 0);

  // The lowest mastery level selects the row with the resonance bonus.
  if (hero.masteries.empty()) return;
  const int32_t all = std::ranges::min(hero.masteries | std::views::values);
  const MasteryGongmingTableItem* reached = nullptr;
  for (const MasteryGongmingTableItem& row : tables_.get<MasteryGongmingTableItem>())
    if (row.ListID.number().value_or(all + 1) <= all && (!reached || *row.ListID.number() > *reached->ListID.number()))
      reached = &row;
  if (reached) addValuesAndRates(to, *reached);
}

HeroPropertyDic HeroFormula::masteries(const std::map<std::string, int32_t>& levels) const {
  static const Growing<MasteryTableItem> columns;
  HeroPropertyDic raw;
  for (const auto& [id, level] : levels)
    if (const MasteryTableItem* const row = level ? tables_.row<MasteryTableItem>(id) : nullptr)
      addValues(raw, *row, columns, static_cast<float>(level));
  return raw;
}

HeroPropertyDic HeroFormula::resonance(const MasteryGongmingTableItem& row) {
  HeroPropertyDic given;
  addValuesAndRates(given, row);
  return given;
}

void HeroFormula::addEffect(HeroPropertyDic& to, std::string_view effectListID) const {
  const EffectTableItem* const effect = effectListID.empty() ? nullptr : tables_.row<EffectTableItem>(effectListID);
  if (!effect) return;
  for (int32_t i = 0; i < effect->AttIdCount() && !effect->GetAttIdByIndex(i).empty(); ++i) {
    const float value = effect->GetValueByIndex(i);
    const TableText& formula = effect->GetFormulaByIndex(i);
    if (formula == PropertyHelper::EFFECT_FORMULA_TYPE_ADD) to.add(effect->GetAttIdByIndex(i), value, 0);
    if (formula == PropertyHelper::EFFECT_FORMULA_TYPE_RATE) to.add(effect->GetAttIdByIndex(i), 0, value);
  }
}

float HeroFormula::global(std::string_view name) const {
  const globalsTableItem* const row = tables_.row<globalsTableItem>(name);
  return row ? row->DoubleValue : 0;
}

const MemberTable<HeroBonusSources::Soldier> kSupportSoldier =
    Members<&HeroBonusSources::Soldier::kind, &HeroBonusSources::Soldier::effects>{};
const MemberTable<HeroBonusSources::EquipmentPiece> kSupportPiece =
    Members<&HeroBonusSources::EquipmentPiece::kind, &HeroBonusSources::EquipmentPiece::level,
        &HeroBonusSources::EquipmentPiece::stars, &HeroBonusSources::EquipmentPiece::effects>{};
const MemberTable<HeroBonusSources> kHeroBonuses =
    Members<&HeroBonusSources::soldiers, &HeroBonusSources::equipment, &HeroBonusSources::fates>{};

}  // namespace rules
}  // namespace Ostra
