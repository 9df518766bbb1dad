#include "heroes/HeroHelper.h"

#include <algorithm>

#include "heroes/HeroDataHelper.h"
#include "heroes/HeroPropertyHelper.h"
#include "heroes/SoldierModel.h"
#include "rules/CombatPower.h"
#include "state/EquipmentModel.h"
#include "state/PlayerData.h"
#include "state/ReqsData.h"
#include "tables/EffectTableItem.h"
#include "tables/EquipmentTableItem.h"
#include "tables/Equipment_resonateTableItem.h"
#include "tables/ExcelData.h"
#include "tables/ExcelDataHelper.h"
#include "tables/Globals.h"
#include "tables/MasteryTableItem.h"
#include "tables/TableHelper.h"
#include "tables/TableProvider.h"
#include "tables/reqTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra {

bool HeroHelper::CanHeroSoliderUplevel(const SoldierModel& soldier) {
  if (!soldier.tableSoldier || soldier.levels >= soldier.tableSoldier->MaxLevel) return false;
  const unitTableItem* const next =
      TableHelper::GetSoldierByClientNameAndLevel(soldier.tableSoldier->ClientName, soldier.levels + 1);
  const reqTableItem* const cost = next ? ExcelData::GetreqTableItem(next->UpgradeCostReq) : nullptr;
  const auto& player = GameData::PlayerData::Instance();
  return cost && player.level() >= next->CityLevel && player.GetTok(cost->ResType1) >= cost->ResNum1;
}

bool HeroHelper::IsUnlockHeroMastery(const std::shared_ptr<HeroData>& hero) {
  return hero && hero->Level >= Globals::number("MASTERY_HERO_LEVELS");
}

bool HeroHelper::IsFullHeroMastery(const HeroData& hero, int32_t level) {
  return level >= hero.Level || level >= Globals::number("MASTERY_MAX_LEVEL");
}

bool HeroHelper::HasHeroMasteryUplevelNeedCost(std::string_view masteryListID) {
  const MasteryTableItem* const row = ExcelData::GetMasteryTableItem(masteryListID);
  if (!row) return false;
  for (const TableText& cost : {row->CostReq1, row->CostReq2})
    if (!cost.empty() && Holdings::IsHaveCostReq(cost, 1)) return true;
  return Holdings::HasNum("Tok", TokenType::Tok_Mastery) >= row->CostMasteryExp;
}

bool HeroHelper::CanHeroMasteryUplevel(const std::shared_ptr<HeroData>& hero, const std::string& masteryListID) {
  if (!IsUnlockHeroMastery(hero)) return false;
  const MasteryVO* const mastery = hero->masteryMap.find(masteryListID);
  return mastery && !IsFullHeroMastery(*hero, mastery->level) && HasHeroMasteryUplevelNeedCost(masteryListID);
}

int32_t HeroHelper::GetEnoughMasteryNum(const Masteries& masteries, int32_t level) {
  return static_cast<int32_t>(
      std::ranges::count_if(masteries, [&](const auto& mastery) { return mastery.second.level >= level; }));
}

int32_t HeroHelper::GetActiveMasteryGongmingLevel(const Masteries& masteries) {
  int32_t lowest = std::numeric_limits<int32_t>::max();
  for (const auto& [id, mastery] : masteries) lowest = std::min(lowest, mastery.level);
  return ExcelDataHelper::GetMasteryGongmingLevelByMasteryLevel(lowest);
}

std::string HeroHelper::GetActiveMasteryGongmingListID(const Masteries& masteries) {
  return ExcelDataHelper::GetMasteryGongmingListIDByMasteryGongmingLevel(GetActiveMasteryGongmingLevel(masteries));
}

MasteryExperienceGain HeroHelper::Learn(HeroData& hero, int32_t experience) {
  const int32_t before = hero.masteryExp;
  hero.ChangeMasteryExp(experience);
  if (!hero.heroTableItem) return {};
  const rules::HeroProgress state = HeroPropertyHelper::stateOf(hero);
  const int32_t needed = rules::HeroUpgradeRules(loadedTables()).masteryExperienceNeeded(state);
  if (needed <= 0) return {};
  return {.gained = experience,
      .before = before % needed,
      .needed = needed,
      .levels = state.masteryLevels() + before / needed};
}

std::string HeroHelper::GetHeroTupoListID(int32_t quality, int32_t tupoCount) {
  return tupoCount < 1 ? "" : fmt::format_int(quality * 10 + tupoCount).str();
}

int32_t HeroHelper::GetHeroBattleValue(const HeroData& hero, BattleLineupType type) {
  const std::shared_ptr<BattleUnitModel> model = hero.GetBattleUnitModel(type);
  return model ? rules::combatPowerOf(*model, loadedTables().get<globalsTableItem>()) : 0;
}

OrderedMap<std::string, std::vector<std::shared_ptr<EquipmentModel>>> HeroHelper::GetSameGroupEquip(
    Equipments equipments) {
  OrderedMap<std::string, std::vector<std::shared_ptr<EquipmentModel>>> groups;
  for (const auto& equipment : equipments)
    if (equipment && equipment->tableEquipment) groups[equipment->tableEquipment->ResonatGroupID].push_back(equipment);
  return groups;
}

std::vector<const Equipment_resonateTableItem*> HeroHelper::GetSameGroupResonateID(std::string_view group) {
  std::vector<const Equipment_resonateTableItem*> rows;
  for (const Equipment_resonateTableItem& row : ExcelData::GetEquipment_resonateDic())
    if (row.GroupID == group) rows.push_back(&row);
  return rows;
}

std::vector<const Equipment_resonateTableItem*> HeroHelper::GetMeetResoance(Equipments equipments) {
  std::vector<rules::HeroBonusSources::EquipmentPiece> pieces;
  for (const auto& equipment : equipments)
    if (equipment && equipment->tableEquipment) pieces.push_back(HeroPropertyHelper::pieceOf(*equipment));
  return rules::resonances(loadedTables(), pieces);
}

std::string HeroHelper::GetEquipResonanceProperty(std::string_view attrName, Equipments equipments) {
  std::string text;
  float total = 0;
  for (const Equipment_resonateTableItem* row : GetMeetResoance(equipments)) {
    const EffectTableItem* const effect = ExcelData::GetEffectTableItem(row->EffectID);
    for (int32_t i = 0; effect && i < std::min(effect->Num, effect->AttIdCount()); ++i) {
      if (effect->GetAttIdByIndex(i) != attrName) continue;
      total += effect->GetValueByIndex(i);
      if (effect->GetFormulaByIndex(i) == PropertyHelper::EFFECT_FORMULA_TYPE_ADD) text = fmt::format("{:.7g}", total);
      if (effect->GetFormulaByIndex(i) == PropertyHelper::EFFECT_FORMULA_TYPE_RATE)
        text = fmt::format("{:.7g}%", total * 100);
    }
  }
  return text;
}

std::vector<std::shared_ptr<HeroData>> HeroHelper::AddHeroAndSoldier(const Json& rewards) {
  std::vector<std::shared_ptr<HeroData>> heroes;
  for (const Json& reward : rewards.as_array()) {
    if (jsonText(reward.at("catalog")) != "Her") continue;
    heroes.push_back(
        HeroDataHelper::NewHeroData(jsonInteger<int64_t>(reward.at("extend2")), jsonText(reward.at("type")), 1));
    HeroDataHelper::IsNewGet(*heroes.back(), true);
  }
  return heroes;
}

int32_t GameUtility::SortHeroList(const HeroData& a, const HeroData& b) {
  const auto rank = [](const HeroData& hero) {
    return std::tuple(
        !hero.IsAttackStatus(), -hero.Quality, hero.HeroCareer, -hero.Level, -hero.Star, std::string_view(hero.ListID));
  };
  const auto order = rank(a) <=> rank(b);
  return order < 0 ? -1 : order > 0;
}

const MemberTable<HeroHelper> kHeroHelper = Members<&HeroHelper::CanHeroSoliderUplevel,
    &HeroHelper::IsUnlockHeroMastery, &HeroHelper::IsFullHeroMastery, &HeroHelper::HasHeroMasteryUplevelNeedCost,
    &HeroHelper::CanHeroMasteryUplevel, &HeroHelper::GetEnoughMasteryNum, &HeroHelper::GetActiveMasteryGongmingLevel,
    &HeroHelper::GetActiveMasteryGongmingListID, &HeroHelper::GetHeroTupoListID, &HeroHelper::GetHeroBattleValue,
    &HeroHelper::GetSameGroupEquip, &HeroHelper::GetSameGroupResonateID, &HeroHelper::GetMeetResoance,
    &HeroHelper::GetEquipResonanceProperty, &HeroHelper::AddHeroAndSoldier, &GameUtility::SortHeroList>{};

}  // namespace Ostra
