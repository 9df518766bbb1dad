#include "rules/Gear.h"

#include <algorithm>

#include "tables/EquipmentTableItem.h"
#include "tables/Equipment_advanceTableItem.h"
#include "tables/Equipment_levelsTableItem.h"
#include "tables/FragmentTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra::rules {

std::vector<Price> fragmentsFor(const FragmentTableItem& whole, int32_t held, int32_t universal) {
  const int32_t missing = std::max(whole.Num - held, 0);
  if (missing > whole.AlmightyMaxNum || missing > universal) return {};
  std::vector<Price> prices = {{"Fra", whole.ListID, whole.Num - missing}};
  if (missing > 0) prices.push_back({"Fra", whole.AlmightyName, missing});
  return prices;
}

std::vector<UnlockableGearSlot> gearSlots(const heroTableItem& hero) {
  constexpr int32_t kNever = -1;
  std::vector<UnlockableGearSlot> places;
  const auto add = [&](int32_t level, int32_t awakenings) {
    places.push_back({static_cast<int32_t>(places.size()) + 1, level, awakenings});
  };
  for (int32_t i = 0; i < heroTableItem::EquOnlockLevelCount(); ++i)
    if (const int32_t level = hero.GetEquOnlockLevelByIndex(i); level != kNever) add(level, 0);
  for (int32_t i = 0; i < hero.AwakenEquNum; ++i) add(0, hero.AwakenEquLevel);
  return places;
}

bool canBeLed(const unitTableItem& soldier, int32_t heroLevel) { return heroLevel >= soldier.RequireHeroLevel; }

const unitTableItem* GearUpgradeRules::soldierAt(std::string_view clientName, int32_t level) const {
  for (const unitTableItem& row : tables_.get<unitTableItem>())
    if (row.Level == level && row.ClientName == clientName) return &row;
  return nullptr;
}

NextUpgrade GearUpgradeRules::soldierLevel(const unitTableItem& soldier) const {
  const unitTableItem* const next =
      soldier.Level < soldier.MaxLevel ? soldierAt(soldier.ClientName, soldier.Level + 1) : nullptr;
  if (!next) return {};
  return UpgradeTerms{.price = pricesOf(tables_, next->UpgradeCostReq), .cityLevel = next->CityLevel};
}

NextUpgrade GearUpgradeRules::speciality(const unitTableItem& soldier) const {
  if (soldier.SpecialityNum < 1) return {};
  return UpgradeTerms{.price = pricesOf(tables_, soldier.SpecialityReq)};
}

std::vector<const unitTableItem*> GearUpgradeRules::evolved(int32_t quality) const {
  std::vector<const unitTableItem*> better;
  for (const unitTableItem& row : tables_.get<unitTableItem>())
    if (row.IsShow && row.Level == 1 && row.Quality == quality + 1) better.push_back(&row);
  return better;
}

GearUpgradeRules::EquipmentColumns GearUpgradeRules::columnsOf(const EquipmentTableItem& row) {
  return {row.Quality, row.MaxLevel, row.AdvanceLimit, row.LevelExp};
}
NextUpgrade GearUpgradeRules::equipmentLevel(const EquipmentTableItem& row, int32_t now) const {
  return level(columnsOf(row), now);
}
NextUpgrade GearUpgradeRules::equipmentStar(const EquipmentTableItem& row, int32_t now) const {
  return star(columnsOf(row), now);
}
std::vector<int32_t> GearUpgradeRules::specialityStars(int32_t quality) const {
  std::vector<const Equipment_advanceTableItem*> rows;
  for (const Equipment_advanceTableItem& row : tables_.get<Equipment_advanceTableItem>())
    if (row.Quality == quality) rows.push_back(&row);
  std::ranges::stable_sort(rows, {}, &Equipment_advanceTableItem::StarLv);
  std::vector<int32_t> stars = {0};
  int32_t places = 0;
  for (const Equipment_advanceTableItem* const row : rows)
    for (; places < row->SpecialityNum; ++places) stars.push_back(row->StarLv);
  return stars;
}

int32_t GearUpgradeRules::specialitySlots(const EquipmentTableItem& kind, int32_t stars) const {
  return static_cast<int32_t>(
      std::ranges::count_if(specialityStars(kind.Quality), [stars](int32_t opens) { return opens <= stars; }));
}

NextUpgrade GearUpgradeRules::specialities(const EquipmentTableItem& kind, int32_t stars, int32_t locked) const {
  const auto* const row = atStar(columnsOf(kind), stars);
  if (!row || locked >= specialitySlots(kind, stars)) return {};
  UpgradeTerms terms{.price = pricesOf(tables_, row->SpecialityReq)};
  const int32_t fragments =
      row->GetSpecialityFraNum_ByIndex(std::min(locked, Equipment_advanceTableItem::SpecialityFraNum_Count() - 1));
  if (!kind.Fragment.empty() && fragments > 0) terms.price.push_back({"Fra", kind.Fragment, fragments});
  return terms;
}

NextUpgrade GearUpgradeRules::armourLevel(int32_t now) const { return level(armour(), now); }
NextUpgrade GearUpgradeRules::armourStar(int32_t now) const {
  NextUpgrade terms = star(armour(), now);
  if (terms) terms->chance = 1;
  return terms;
}

NextUpgrade GearUpgradeRules::level(const EquipmentColumns& kind, int32_t level) const {
  const auto* const row = tables_.get<Equipment_levelsTableItem>().find(std::to_string(level + 1));
  if (!row || level >= kind.mostLevels) return {};
  UpgradeTerms terms{
      .price = {{"Tok", std::string(kind.token), row->GetExpByIndex(kind.quality)}}, .cityLevel = row->CityLevel};
  // Each star raises the maximum level. Finds the fewest stars that allow the next level.
  for (; terms.stars <= kind.mostStars; ++terms.stars)
    if (const auto* const star = atStar(kind, terms.stars); star && level < star->MaxLevel) return terms;
  return {};
}

NextUpgrade GearUpgradeRules::star(const EquipmentColumns& kind, int32_t stars) const {
  const auto *const now = atStar(kind, stars), *const next = atStar(kind, stars + 1);
  if (stars >= kind.mostStars || !now || !next) return {};
  return UpgradeTerms{.price = pricesOf(tables_, now->ReqID), .level = next->ReqLevel, .chance = now->SuccessRate};
}

const Equipment_advanceTableItem* GearUpgradeRules::atStar(const EquipmentColumns& kind, int32_t stars) const {
  // The player's own armour has quality 0. The table starts at quality 1, so the armour uses these rows.
  const int32_t quality = std::max(kind.quality, 1);
  return tables_.get<Equipment_advanceTableItem>().find(fmt::format("{}{}", quality, stars));
}

}  // namespace Ostra::rules
