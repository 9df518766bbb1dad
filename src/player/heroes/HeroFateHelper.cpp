#include "heroes/HeroFateHelper.h"

#include <algorithm>

#include "core/GameConfigManager.h"
#include "core/Reflection.h"
#include "heroes/LineupHelper.h"
#include "tables/ExcelData.h"
#include "tables/TableProvider.h"
#include "tables/heroTableItem.h"
#include "tables/hero_fateTableItem.h"

namespace Ostra {

namespace {

using Lineups = BattleLineupType;

constexpr std::array kLineups = {
    Lineups::NoLineup, Lineups::Attack, Lineups::Defend, Lineups::Arena, Lineups::Performing, Lineups::MajiaLine};
constexpr auto kAll = static_cast<Lineups>(63);

Lineups lineupsWith(std::string_view heroListID) {
  Lineups found = Lineups::Default;
  for (const Lineups each : kLineups)
    if (LineupHelper::IsHasHeroListID(each, heroListID)) found = EnumFlagsHelper::AddFlag(found, each);
  return found;
}

// Returns the lineups in which a condition of a fate is met.
Lineups lineupsWhereMet(const HeroData& hero, std::string_view kind, std::string_view id) {
  if (kind == "Her") return GameConfigManager::IsGameEditor() ? Lineups::Default : lineupsWith(id);
  if (kind == "Equ") return hero.CheckEquipmentInHero(id, 0) ? kAll : Lineups::Default;
  return kind == "Uni" ? kAll : Lineups::Default;
}

bool hasCondition(const hero_fateTableItem& fate, std::string_view id) {
  for (int32_t i = 0; i < fate.ConditionCount(); ++i)
    if (fate.GetConditionByIndex(i) == id) return true;
  return false;
}

// Returns the row of a hero's fate; null: the hero has no fate with this index.
const hero_fateTableItem* fateOf(const heroTableItem& row, int32_t index) {
  const TableText& id = row.GetFateByIndex(index);
  return id.empty() ? nullptr : ExcelData::Gethero_fateTableItem(id);
}

}  // namespace

std::array<BattleLineupType, HeroFateHelper::kFates> HeroFateHelper::GetHeroFateInfo(const HeroData& hero) {
  std::array<Lineups, kFates> result{};
  if (!hero.heroTableItem) return result;
  const auto holds =
      rules::fatesOf(loadedTables(), {.kind = hero.heroTableItem, .stars = hero.Star, .awakenings = hero.AwakenCount},
          [&](std::string_view kind, std::string_view id) {
            return static_cast<uint32_t>(lineupsWhereMet(hero, kind, id));
          });
  for (size_t i = 0; i < kFates; ++i) result[i] = static_cast<Lineups>(holds[i] & static_cast<uint32_t>(kAll));
  return result;
}

std::vector<HeroFateHelper::UnLockFateStruct> HeroFateHelper::getUnlockedFate(const HeroData& hero, Lineups lineType) {
  std::vector<UnLockFateStruct> unlocked;
  const auto holds = GetHeroFateInfo(hero);
  const heroTableItem* const row = hero.heroTableItem;
  for (int32_t i = 0; row && i < row->FateCount(); ++i)
    if (EnumFlagsHelper::HasFlag(holds[static_cast<size_t>(i)], lineType))
      unlocked.push_back({row->ListID, row->GetFateByIndex(i), row->GetFateEffByIndex(i)});
  return unlocked;
}

std::vector<HeroFateHelper::UnLockFateStruct> HeroFateHelper::GetTargetHeroFate(
    const HeroData& hero, const HeroData& target, Lineups lineType) {
  std::vector<UnLockFateStruct> linking;
  if (!hero.heroTableItem || !target.heroTableItem) return linking;
  const heroTableItem& row = *hero.heroTableItem;
  const auto holds = GetHeroFateInfo(hero);
  for (int32_t i = 0; i < row.FateCount(); ++i) {
    const hero_fateTableItem* const fate = fateOf(row, i);
    if (!fate || !EnumFlagsHelper::HasFlag(holds[static_cast<size_t>(i)], lineType)) continue;
    for (int32_t c = 0; c < fate->ConditionCount(); ++c)
      if (fate->GetConditionByIndex(c) == target.heroTableItem->ListID)
        linking.push_back({row.ListID, fate->ListID, row.GetFateEffByIndex(i)});
  }
  return linking;
}

void HeroFateHelper::FillHeroFate(std::string_view heroListID, std::vector<const hero_fateTableItem*>& rows) {
  rows.clear();
  for (const hero_fateTableItem& fate : ExcelData::Gethero_fateDic())
    for (int32_t c = 0; c < fate.ConditionCount(); ++c)
      if (fate.GetConditionTypeByIndex(c) == "Her" && fate.GetConditionByIndex(c) == heroListID) {
        rows.push_back(&fate);
        break;
      }
}

bool HeroFateHelper::HasTargetFate(const heroTableItem& row, std::string_view fateListID) {
  for (int32_t i = 0; i < row.FateCount(); ++i)
    if (row.GetFateByIndex(i) == fateListID) return true;
  return false;
}

HeroFateHelper::HeroLineOrFateType HeroFateHelper::GetHeroLineOrFateType(
    std::string_view heroListID, const std::vector<std::shared_ptr<HeroData>>& excluded) {
  if (LineupHelper::IsHasHeroListID(Lineups::Attack, heroListID)) return HeroLineOrFateType::Line;
  for (const auto& hero : LineupHelper::GetHeroDataList(Lineups::Attack)) {
    if (!hero->heroTableItem || std::ranges::find(excluded, hero) != excluded.end()) continue;
    for (int32_t i = 0; i < hero->heroTableItem->FateCount(); ++i)
      if (const hero_fateTableItem* fate = fateOf(*hero->heroTableItem, i); fate && hasCondition(*fate, heroListID))
        return HeroLineOrFateType::Fate;
  }
  return HeroLineOrFateType::None;
}

using UnlockedFate = HeroFateHelper::UnLockFateStruct;
const MemberTable<UnlockedFate> kUnLockFateStruct =
    Members<&UnlockedFate::heroListID, &UnlockedFate::fateCondition, &UnlockedFate::fateEffect>{};
const EnumTable<HeroFateHelper::HeroLineOrFateType> kHeroLineOrFateType =
    Members<HeroFateHelper::HeroLineOrFateType::None, HeroFateHelper::HeroLineOrFateType::Line,
        HeroFateHelper::HeroLineOrFateType::Fate>{};

const MemberTable<HeroFateHelper> kHeroFateHelper = Members<&HeroFateHelper::kFates, &HeroFateHelper::GetHeroFateInfo,
    &HeroFateHelper::getUnlockedFate, &HeroFateHelper::GetTargetHeroFate, &HeroFateHelper::FillHeroFate,
    &HeroFateHelper::HasTargetFate, &HeroFateHelper::GetHeroLineOrFateType>{};

}  // namespace Ostra
