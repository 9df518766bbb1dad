#include "heroes/HeroPropertyHelper.h"

#include <unordered_map>

#include "core/EventHelper.h"
#include "core/Reflection.h"
#include "heroes/HeroFateHelper.h"
#include "heroes/SoldierModel.h"
#include "hotscript/HotScriptManager.h"
#include "rules/Gear.h"
#include "state/EquipmentModel.h"
#include "tables/ExcelData.h"
#include "tables/ExcelDataHelper.h"
#include "tables/MasteryGongmingTableItem.h"
#include "tables/TableProvider.h"
#include "tables/heroTableItem.h"

namespace Ostra {

namespace {

rules::HeroFormula formula() { return rules::HeroFormula(loadedTables()); }

std::map<std::string, int32_t> levelsOf(const OrderedMap<std::string, MasteryVO>& masteries) {
  std::map<std::string, int32_t> levels;
  for (const auto& [id, mastery] : masteries) levels[id] = mastery.level;
  return levels;
}

// A function of the script module that can change a hero's stats before they are added up. It receives the origin and
// the ids of the hero, and the three members of HeroFormula::StatParts.
struct ModuleStatFunction {
  std::weak_ptr<ScriptDomain> domain;
  HotObject method;

  static const HotObject& find() {
    ModuleStatFunction& rule = service<ModuleStatFunction>();
    const std::shared_ptr<ScriptDomain>& domain = HotScriptManager::Instance().appdomain();
    if (rule.domain.lock() != domain) {
      const HotObject type =
          domain ? domain->type("HotScript.GameModule.HeroProperty.HotScriptHeroPropertyHelper") : HotObject();
      rule = {domain, type ? domain->method(type, "FillHeroProperty", 7) : HotObject()};
    }
    return rule.method;
  }
};

void letModuleChange(const HeroData& hero, rules::HeroFormula::StatParts& parts) {
  const HotObject& rule = ModuleStatFunction::find();
  if (!rule) return;
  const std::array changed = {&parts.base, &parts.add, &parts.after};
  std::array<std::shared_ptr<HeroPropertyDic>, 3> given;
  for (size_t i = 0; i < 3; ++i) given[i] = std::make_shared<HeroPropertyDic>(*changed[i]);
  const std::string enemy = hero.From == HeroFromType::My ? "" : hero.EnemyHeroListID;
  const std::array<Value, 7> arguments = {
      static_cast<int32_t>(hero.From), hero.GUID, hero.ListID, enemy, given[0], given[1], given[2]};
  EventHelper::Do([&] {  // if the function fails, the stats stay unchanged
    rule.domain().call(rule, arguments);
    for (size_t i = 0; i < 3; ++i) *changed[i] = *given[i];
  });
}

}  // namespace

rules::HeroProgress HeroPropertyHelper::stateOf(const HeroData& hero) {
  rules::HeroProgress state{.kind = hero.heroTableItem,
      .level = hero.Level,
      .stars = hero.Star,
      .breakthroughs = hero.tupoCount,
      .awakenings = hero.AwakenCount,
      .fosterStair = hero.fosterStair,
      .masteries = levelsOf(hero.masteryMap),
      .potential = {hero.potentialMap.begin(), hero.potentialMap.end()},
      .draws = hero.RefreshPotentialCount,
      .masteryExperience = hero.masteryExp};
  for (const auto& [slot, isFilled] : hero.fosterSlot)
    if (isFilled) state.fostered.insert(slot);
  return state;
}

rules::HeroBonusSources::EquipmentPiece HeroPropertyHelper::pieceOf(const EquipmentModel& equipment) {
  rules::HeroBonusSources::EquipmentPiece piece{equipment.tableEquipment, equipment.levels, equipment.star};
  for (const auto& [id, special] : equipment.EquipmentSpecialDic) piece.effects.push_back(special.SpecialEffect);
  return piece;
}

rules::HeroBonusSources HeroPropertyHelper::bonusesOf(const HeroData& hero, BattleLineupType lineType) {
  rules::HeroBonusSources support;
  for (const auto& soldier : hero.AddditionSoldier) {
    if (!soldier || !soldier->tableSoldier) continue;
    support.soldiers.push_back({soldier->tableSoldier});
    for (const auto& [id, special] : soldier->SoldierSpecialDic)
      support.soldiers.back().effects.push_back(special.SpecialEffect);
  }
  for (const auto& equipment : hero.EquipmentIds)
    if (equipment && equipment->tableEquipment) support.equipment.push_back(pieceOf(*equipment));
  if (hero.From != HeroFromType::My || !hero.heroTableItem) return support;
  const auto fates = HeroFateHelper::GetHeroFateInfo(hero);
  for (size_t i = 0; i < fates.size(); ++i)
    if (EnumFlagsHelper::HasFlag(fates[i], lineType))
      support.fates.push_back(hero.heroTableItem->GetFateEffByIndex(static_cast<int32_t>(i)));
  return support;
}

HeroPropertyDic HeroPropertyHelper::CalculationPropertyValue(
    const HeroData& hero, const rules::HeroProgress& state, BattleLineupType lineType) {
  rules::HeroProgress withOriginalRow = state;
  // A preset enemy has a changed copy of its hero's row. Its stats come from the original row.
  withOriginalRow.kind = ExcelData::GetheroTableItem(hero.ListID);
  if (!withOriginalRow.kind) return {};
  rules::HeroFormula::StatParts parts = formula().statParts(withOriginalRow, bonusesOf(hero, lineType));
  letModuleChange(hero, parts);
  return formula().combined(parts);
}

float HeroPropertyHelper::GetMasteryBasicPropertyValue(
    const OrderedMap<std::string, MasteryVO>& masteryMap, std::string_view name) {
  return formula().masteries(levelsOf(masteryMap))[name].PropertyValue;
}

const HeroPropertyDic* HeroPropertyHelper::GetMasteryGongmingAdjacentLevelAddProperty(int32_t level) {
  // The cache uses rows as keys, because tables that are loaded again have new rows.
  using ResonanceBonuses = std::unordered_map<const MasteryGongmingTableItem*, HeroPropertyDic>;
  const auto rowOf = [](int32_t of, int32_t offset) {
    return ExcelData::GetMasteryGongmingDic().find(
        ExcelDataHelper::GetMasteryGongmingListIDByMasteryGongmingLevelAndOffset(of, offset));
  };
  const MasteryGongmingTableItem* const row = rowOf(level, 0);
  if (!row) return nullptr;
  const auto [made, isNew] = service<ResonanceBonuses>().try_emplace(row, rules::HeroFormula::resonance(*row));
  const MasteryGongmingTableItem* const before = isNew ? rowOf(level, -1) : nullptr;
  if (!before) return &made->second;
  const HeroPropertyDic less = rules::HeroFormula::resonance(*before);
  for (size_t stat = 0; stat < kHeroStats; ++stat) made->second[stat] = made->second[stat] - less[stat];
  return &made->second;
}

const MemberTable<HeroPropertyData> kHeroPropertyData =
    Members<&HeroPropertyData::PropertyValue, &HeroPropertyData::PropertyValueRate, &HeroPropertyData::ToString>{};

const MemberTable<HeroPropertyDic> kHeroPropertyDic = Members<&HeroPropertyDic::Get, &HeroPropertyDic::Add>{};

const MemberTable<HeroPropertyHelper> kHeroPropertyHelper = {
    Members<&HeroPropertyHelper::stateOf, &HeroPropertyHelper::pieceOf, &HeroPropertyHelper::bonusesOf,
        taking<const HeroData&, BattleLineupType>(&HeroPropertyHelper::CalculationPropertyValue),
        taking<const HeroData&, const rules::HeroProgress&, BattleLineupType>(
            &HeroPropertyHelper::CalculationPropertyValue),
        &HeroPropertyHelper::GetMasteryAddPropertyValue, &rules::armourFactor, &rules::armourFragments>{},
    {"CalculationPropertyValue", +[](const HeroPropertyDic& base, const HeroPropertyDic& add,
                                      const HeroPropertyDic& after) { return formula().combined({base, add, after}); }},
    {"HeroPropertyTypes", +[] { return std::vector<std::string>(kHeroStatNames.begin(), kHeroStatNames.end()); }},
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
