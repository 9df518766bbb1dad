#include "viewmodels/HeroViewModel.h"

#include <algorithm>

#include "core/Reflection.h"
#include "heroes/BuildingAddress.h"
#include "heroes/CombatPowerTracker.h"
#include "heroes/HeroDataHelper.h"
#include "heroes/HeroFateHelper.h"
#include "heroes/HeroHelper.h"
#include "heroes/HeroPropertyHelper.h"
#include "heroes/HeroServerMessage.h"
#include "heroes/LineupHelper.h"
#include "heroes/PlayerHeroData.h"
#include "net/messages/ServerRecords.h"
#include "rules/Heroes.h"
#include "state/Gains.h"
#include "tables/ExcelData.h"
#include "tables/Globals.h"
#include "tables/MasteryTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/hero_fateTableItem.h"
#include "ui/Screens.h"
#include "viewmodels/UpgradeOffer.h"

namespace Ostra {

namespace {

using GameData::PlayerHeroData;
using Hero = std::shared_ptr<HeroData>;
using rules::HeroUpgrade;

PlayerHeroData& store() { return PlayerHeroData::Instance(); }

// --- Upgrades.

rules::HeroUpgradeRules upgradeRules() { return rules::HeroUpgradeRules(loadedTables()); }

struct NamedHeroUpgradeKind {
  std::string_view name;
  HeroUpgrade::Kind kind;
  std::optional<rules::Rebirth> undoneBy;  // the rebirth that takes these upgrades back; none: they are permanent
};
constexpr NamedHeroUpgradeKind kNamedUpgrades[] = {
    {"Level", HeroUpgrade::Level, rules::Rebirth::Level},
    {"Star", HeroUpgrade::Star, {}},
    {"Foster", HeroUpgrade::FosterSlot, rules::Rebirth::Foster},
    {"Breakthrough", HeroUpgrade::Breakthrough, rules::Rebirth::Breakthrough},
    {"Awakening", HeroUpgrade::Awakening, {}},
    {"Potential", HeroUpgrade::Potential, rules::Rebirth::Potential},
    {"Mastery_", HeroUpgrade::Mastery, rules::Rebirth::Mastery},
};
const NamedHeroUpgradeKind& namedUpgrade(std::string_view name) {
  const auto way = std::ranges::find_if(
      kNamedUpgrades, [&](const NamedHeroUpgradeKind& each) { return name.starts_with(each.name); });
  if (way == std::end(kNamedUpgrades)) throw Error("Unknown upgrade of heroes '{}'. HeroViewModel.h lists them.", name);
  return *way;
}

// Reads the name of an upgrade such as "Mastery_MaxHP:2". The number says how the player pays: 1 with books, 2 with
// gems, 3 with experience. Without a number, the player pays with books.
HeroUpgrade masteryUpgrade(const std::string& name) {
  const size_t colon = name.find(':');
  const int32_t price = colon == std::string::npos ? 1 : std::stoi(name.substr(colon + 1));
  return {HeroUpgrade::Mastery, name.substr(0, colon), static_cast<rules::MasteryPrice>(price)};
}

HeroUpgrade upgradeOf(const HeroData& hero, const std::string& name) {
  const NamedHeroUpgradeKind& way = namedUpgrade(name);
  if (way.kind == HeroUpgrade::Mastery) return masteryUpgrade(name);
  if (way.kind != HeroUpgrade::FosterSlot) return {way.kind};
  // Foster fills the next free slot. If all slots are filled, it raises the hero's foster stage, which empties the
  // slots.
  for (const auto& [slot, isFilled] : hero.fosterSlot)
    if (!isFilled) return {HeroUpgrade::FosterSlot, slot};
  return {HeroUpgrade::FosterStair};
}

HeroPropertyDic statsOf(const HeroData& hero, const rules::HeroProgress& state) {
  return HeroPropertyHelper::CalculationPropertyValue(hero, state, BattleLineupType::Attack);
}

std::string textOfGains(const HeroData& hero, const HeroUpgrade& upgrade, bool isLast) {
  rules::HeroProgress state = HeroPropertyHelper::stateOf(hero);
  const HeroPropertyDic now = statsOf(hero, state);
  if (!isLast) upgrade.apply(state);
  const HeroPropertyDic next = isLast ? now : statsOf(hero, state);
  const bool isWhole = upgrade.kind == HeroUpgrade::Level || upgrade.kind == HeroUpgrade::Star;
  std::string lines;
  for (size_t stat = 0; stat < kGrowingStats; ++stat) {
    const float before = now[stat].PropertyValue, after = next[stat].PropertyValue;
    if (isWhole)
      lines += (lines.empty() ? "" : "\n") + statLine(kHeroStatNames[stat], before, after);
    else
      lines += gainOf(kHeroStatNames[stat], before, after);
  }
  return lines;
}

std::shared_ptr<Sprite> iconFor(const HeroData& hero, const HeroUpgrade& upgrade) {
  constexpr int32_t kAwakenings = 5;
  switch (upgrade.kind) {
    case HeroUpgrade::FosterSlot: return iconOf(IconType::HeroFosterIcon, "icon_foster_" + upgrade.which);
    case HeroUpgrade::FosterStair: return iconOf(IconType::HeroFosterIcon, "icon_foster_up");
    case HeroUpgrade::Breakthrough: return iconOf(IconType::HeroAwakeInfo, "icon_breakthrough");
    case HeroUpgrade::Awakening:
      return iconOf(
          IconType::HeroAwakeInfo, fmt::format("icon_awaken_{}", std::min(hero.AwakenCount + 1, kAwakenings)));
    case HeroUpgrade::Mastery: {
      const auto* const mastery = ExcelData::GetMasteryTableItem(upgrade.which);
      return mastery ? iconOf(IconType::Mastery, mastery->Icon) : nullptr;
    }
    case HeroUpgrade::Potential: return iconOf(IconType::HeroFosterIcon, "icon_potential");
    default: return iconOf(IconType::HeroIcon, hero.Icon);
  }
}

std::string stageOf(const HeroData& hero, const NamedHeroUpgradeKind& way, const std::string& name) {
  const auto stage = [&]() -> int32_t {
    switch (way.kind) {
      case HeroUpgrade::Level: return hero.Level;
      case HeroUpgrade::Star: return hero.Star;
      case HeroUpgrade::Breakthrough: return hero.tupoCount;
      case HeroUpgrade::Awakening: return hero.AwakenCount;
      case HeroUpgrade::Mastery: {
        const MasteryVO* const mastery = hero.masteryMap.find(masteryUpgrade(name).which);
        return mastery ? mastery->level : 0;
      }
      default: return hero.fosterStair;
    }
  }();
  if (way.kind == HeroUpgrade::Potential)
    return textOf("UI_Potential_Left", {std::max(hero.GetHeroExprienceValue(), 0)});
  if (way.kind != HeroUpgrade::FosterSlot) return textOf("UI_Step_Stage", {stage});
  return textOf("UI_Step_Foster", {stage, static_cast<int32_t>(HeroPropertyHelper::stateOf(hero).fostered.size()),
                                      static_cast<int32_t>(rules::HeroProgress::kFosterSlots)});
}

HeroViewModel::Refund refundOf(const std::optional<rules::HeroUpgradeRules::Refund>& given) {
  HeroViewModel::Refund shown;
  if (!given) {
    shown.missing = textOf("UI_Rebirth_Nothing");
    return shown;
  }
  if (given->gems > 0) shown.costs = CostLine::of({{"Gem", "Gem", given->gems}});
  shown.gains = CostLine::asGains(CostLine::of(given->back));
  shown.missing = CostLine::missingIn(shown.costs);
  return shown;
}

}  // namespace

std::vector<Hero> HeroViewModel::heroes() {
  std::vector<Hero> heroes;
  for (const auto& hero : store().GetAllValues())
    if (hero->heroTableItem) heroes.push_back(hero);
  std::ranges::stable_sort(heroes, [](const Hero& a, const Hero& b) { return GameUtility::SortHeroList(*a, *b) < 0; });
  return heroes;
}

std::vector<Offer> HeroViewModel::standIns(
    BattleLineupType lineup, const std::function<std::string(const HeroData&)>& missing) {
  std::vector<Offer> offers;
  for (const Hero& hero : heroes())
    offers.push_back({.tid = std::to_string(hero->GUID),
        .name = textOf(hero->NameTextID),
        .info = textOf("UI_Hall_Might", {HeroHelper::GetHeroBattleValue(*hero, lineup)}),
        .icon = iconOf(IconType::HeroIcon, hero->Icon),
        .level = hero->Level,
        .missing = missing(*hero)});
  std::ranges::stable_partition(offers, [](const Offer& offer) { return offer.missing.empty(); });
  return offers;
}

Offer HeroViewModel::step(const NotNull<HeroData>& hero, const std::string& name) {
  const NamedHeroUpgradeKind& way = namedUpgrade(name);
  const rules::HeroProgress state = HeroPropertyHelper::stateOf(*hero);
  const HeroUpgrade upgrade = upgradeOf(*hero, name);
  const rules::NextUpgrade next = upgradeRules().next(state, upgrade);
  Offer offer{.tid = name,
      .name = textOf("UI_Rise_" + std::string(way.name)),
      .info = textOfGains(*hero, upgrade, !next),
      .icon = iconFor(*hero, upgrade),
      .level = hero->Level,
      .time = stageOf(*hero, way, name)};
  if (way.kind == HeroUpgrade::Mastery)
    if (const auto* const mastery = ExcelData::GetMasteryTableItem(upgrade.which))
      offer.name = textOf(mastery->NameTextID);
  if (way.kind == HeroUpgrade::Level || way.kind == HeroUpgrade::Star) offer.name = textOf(hero->NameTextID);
  if (way.kind == HeroUpgrade::Potential) offer.needs(bool(next), "UI_Potential_None");
  offerUpgrade(offer, next, state.level, state.stars);
  if (next && next->masteryExperience > 0)  // the hero pays a part of the price itself
    for (CostLine& cost : offer.costs) {
      cost.num += next->masteryExperience;
      cost.has += state.masteryExperience;
    }
  if (way.kind == HeroUpgrade::Potential) {
    for (const Potential& each : potential(hero))
      offer.info += gainOf(each.stat, 0, each.each * static_cast<float>(each.held));
    if (offer.info.empty()) offer.info = textOf("UI_Potential_Info");
  }
  return offer;
}

std::vector<std::string> HeroViewModel::ways(const NotNull<HeroData>& hero) {
  std::vector<std::string> ways = {"Foster", "Breakthrough", "Awakening", "Potential"};
  for (const auto& [key, mastery] : hero->masteryMap) ways.push_back(key);
  return ways;
}

std::vector<std::string> HeroViewModel::payments(const std::string& mastery) {
  using enum rules::MasteryPrice;
  std::vector<std::string> ways;
  for (const auto price : {Book, Experience, Gems})
    ways.push_back(fmt::format("{}:{}", mastery, static_cast<int32_t>(price)));
  return ways;
}

void HeroViewModel::raise(int64_t id, const std::string& name, Callback<> done) {
  const Hero hero = store().GetDataByKey(id);
  if (!hero || !step(hero, name).missing.empty()) return;
  const HeroUpgrade upgrade = upgradeOf(*hero, name);
  const CombatPowerTracker combatPower = CombatPowerTracker::ofHero(id);
  const auto ask = [=](const auto& request, const auto& change) {  // changes the hero after the service has answered
    BuildingAddress::heroTraining().ask<Json>(request, [=](const Json&) {
      change();
      done();
      combatPower.showChange();
    });
  };
  switch (upgrade.kind) {
    case HeroUpgrade::Level: return ask(C2S_Trainhero_Train_Hero_Upgrade{id, 1}, [id] { store().ChangeLevel(id, 1); });
    case HeroUpgrade::Star:
      return ask(C2S_Trainhero_Train_Hero_Advanced{id}, [id, star = hero->Star + 1] { store().SetStar(id, star); });
    case HeroUpgrade::Breakthrough:
      return ask(C2S_Trainhero_Train_Hero_Tupo{id}, [hero] {
        ++hero->tupoCount;
        store().UpdateData(hero->GUID, hero);
      });
    case HeroUpgrade::FosterSlot:
      return ask(
          C2S_Hero_FosterSlot_Lignten{id, upgrade.which}, [=] { store().ChangeHeroFosterState(id, upgrade.which); });
    case HeroUpgrade::FosterStair:
      return ask(C2S_Hero_FosterStair_Upgrade{id}, [id] { store().AddHeroFosterStair(id, 1); });
    case HeroUpgrade::Awakening:
      HeroServerMessage::Instance().SendC2S_Trainhero_Train_Hero_Awaken(*hero, 1);
      done();
      return combatPower.showChange();
    case HeroUpgrade::Potential: return;  // upgraded by drawPotential and acceptPotential instead
    case HeroUpgrade::Mastery: break;
  }
  const int32_t experience = upgradeRules().next(HeroPropertyHelper::stateOf(*hero), upgrade)->masteryExperience;
  const C2S_Hero_Mastery_Upgrade request{id, upgrade.which, std::to_string(static_cast<int32_t>(upgrade.price)), 1};
  BuildingAddress::heroTraining().ask<UpgradeResult>(request, [=](const UpgradeResult& attempt) {
    if (attempt.state == UpgradeResult::kWorked)
      store().ChangeHeroMastery(id, upgrade.which, 1, -experience);
    else
      screens().DriftAlertName("UI_Step_Failed");
    done();
    combatPower.showChange();
  });
}

// --- Potential.

static bool canAcceptPotential(const HeroData& hero) {
  int32_t drawn = 0;
  for (const auto& [stat, points] : hero.drawnPotential) drawn += points;
  return upgradeRules().canAcceptPotential(HeroPropertyHelper::stateOf(hero), drawn);
}

std::vector<HeroViewModel::Potential> HeroViewModel::potential(const NotNull<HeroData>& hero) {
  std::vector<Potential> stats;
  const bool canAccept = canAcceptPotential(*hero);
  for (const auto& [stat, held] : hero->potentialMap) {
    const int32_t* const drawn = canAccept ? hero->drawnPotential.find(stat) : nullptr;
    stats.push_back({stat, held, drawn ? *drawn : 0, Globals::fraction("POTENTIAL_TO_" + stat)});
  }
  return stats;
}

void HeroViewModel::drawPotential(int64_t id, Callback<> done) {
  using DrawnPoints = OrderedMap<std::string, int32_t>;
  const Hero hero = store().GetDataByKey(id);
  if (!hero || !step(hero, "Potential").missing.empty()) return;
  if (!hero->drawnPotential.empty()) BuildingAddress::heroTraining().send(C2S_Hero_Potential_UseOrNot{id, false});
  hero->drawnPotential.clear();
  BuildingAddress::heroTraining().ask<DrawnPoints>(C2S_Hero_Potential_Refresh{id}, [=](const DrawnPoints& drawn) {
    store().SetDrawnPotential(id, drawn);
    done();
  });
}

void HeroViewModel::acceptPotential(int64_t id) {
  const Hero hero = store().GetDataByKey(id);
  if (!hero || !canAcceptPotential(*hero)) return;
  BuildingAddress::heroTraining().send(C2S_Hero_Potential_UseOrNot{id, true});
  const CombatPowerTracker combatPower = CombatPowerTracker::ofHero(id);
  store().AddHeroExprience(id, std::exchange(hero->drawnPotential, {}));
  combatPower.showChange();
}

// --- Fates.

std::vector<HeroViewModel::Fate> HeroViewModel::fates(const NotNull<HeroData>& hero, BattleLineupType lineup) {
  std::vector<Fate> fates;
  const auto holding = HeroFateHelper::GetHeroFateInfo(*hero);
  const heroTableItem* const kind = hero->heroTableItem;
  for (int32_t i = 0; kind && i < kind->FateCount() && !kind->GetFateByIndex(i).empty(); ++i) {
    const hero_fateTableItem* const row = ExcelData::Gethero_fateTableItem(kind->GetFateByIndex(i));
    if (!row) continue;
    Fate fate{.name = textOf(row->NameTextID),
        .info = textOf(row->InfoTextID),
        .effect = effectText(kind->GetFateEffByIndex(i)),
        .icon = iconOf(IconType::HeroFateIcon, row->Icon),
        .holds = EnumFlagsHelper::HasFlag(holding[static_cast<size_t>(i)], lineup)};
    if (hero->Star < row->HeroAdvanceLevel)
      fate.missing = textOf("UI_Step_Stars", {row->HeroAdvanceLevel});
    else if (hero->AwakenCount < row->HeroStrengthenLevel)
      fate.missing = textOf("UI_Gear_Awaken", {row->HeroStrengthenLevel});
    for (int32_t c = 0; c < row->ConditionTypeCount() && !row->GetConditionTypeByIndex(c).empty(); ++c) {
      const std::string type = row->GetConditionTypeByIndex(c), id = row->GetConditionByIndex(c);
      DisplayItem partner = DisplayItems::of(type, id);
      if (type == "Her" && !LineupHelper::IsHasHeroListID(lineup, id)) partner.missing = textOf("UI_Fate_NotThere");
      if (type == "Equ" && !hero->CheckEquipmentInHero(id, 0)) partner.missing = textOf("UI_Fate_NotWorn");
      fate.partners.push_back(std::move(partner));
    }
    fates.push_back(std::move(fate));
  }
  return fates;
}

HeroViewModel::Refund HeroViewModel::rebirth(const NotNull<HeroData>& hero, const std::string& way) {
  const auto undoneBy = namedUpgrade(way).undoneBy;
  return refundOf(undoneBy ? upgradeRules().rebirth(HeroPropertyHelper::stateOf(*hero), *undoneBy) : std::nullopt);
}

void HeroViewModel::beginAnew(const NotNull<HeroData>& hero, const std::string& way) {
  if (!rebirth(hero, way).missing.empty()) return;
  HeroServerMessage& server = HeroServerMessage::Instance();
  server.OnShowGetItem = &showGains;
  server.SendC2S_Trainhero_Train_Hero_Rebirth(static_cast<HeroRebirthType>(*namedUpgrade(way).undoneBy), *hero);
}

std::vector<Hero> HeroViewModel::dismissible() {
  std::vector<Hero> all;
  for (const Hero& hero : heroes())
    if (hero->heroTableItem->IsDecompose && HeroDataHelper::CheckCanBeUsedHero(*hero)) all.push_back(hero);
  std::ranges::reverse(all);
  return all;
}

HeroViewModel::Refund HeroViewModel::dismissal(const NotNull<HeroData>& hero) {
  return refundOf(rules::HeroUpgradeRules::Refund{.back = upgradeRules().dismissal(*hero->heroTableItem)});
}

void HeroViewModel::dismiss(const NotNull<HeroData>& hero) {
  HeroServerMessage& server = HeroServerMessage::Instance();
  server.OnShowGetItem = &showGains;
  server.SendC2S_Trainhero_Train_Hero_Resolve(*hero);
}

void HeroViewModel::lock(const NotNull<HeroData>& hero, bool isLocked) {
  BuildingAddress::heroTraining().send(C2S_Trainhero_Train_Hero_Lock{hero->GUID, isLocked});
  hero->IsLocked = isLocked;
  store().UpdateData(hero->GUID, hero);
}

const MemberTable<HeroViewModel::Refund> kHeroViewModelRefund =
    Members<&HeroViewModel::Refund::costs, &HeroViewModel::Refund::gains, &HeroViewModel::Refund::missing>{};

const MemberTable<HeroViewModel::Potential> kHeroViewModelPotential = Members<&HeroViewModel::Potential::stat,
    &HeroViewModel::Potential::held, &HeroViewModel::Potential::drawn, &HeroViewModel::Potential::each>{};

const MemberTable<HeroViewModel::Fate> kHeroViewModelFate = Members<&HeroViewModel::Fate::name,
    &HeroViewModel::Fate::info, &HeroViewModel::Fate::effect, &HeroViewModel::Fate::missing, &HeroViewModel::Fate::icon,
    &HeroViewModel::Fate::holds, &HeroViewModel::Fate::partners>{};

const MemberTable<HeroViewModel> kHeroViewModel =
    Members<&HeroViewModel::heroes, &HeroViewModel::recruits, &HeroViewModel::tenRecruits, &HeroViewModel::comers,
        &HeroViewModel::recruit, &HeroViewModel::step, &HeroViewModel::ways, &HeroViewModel::payments,
        &HeroViewModel::raise, &HeroViewModel::potential, &HeroViewModel::drawPotential,
        &HeroViewModel::acceptPotential, &HeroViewModel::fates, &HeroViewModel::rebirth, &HeroViewModel::beginAnew,
        &HeroViewModel::dismissible, &HeroViewModel::dismissal, &HeroViewModel::dismiss, &HeroViewModel::lock>{};

}  // namespace Ostra
