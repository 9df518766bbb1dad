#include "rules/Heroes.h"

#include <algorithm>
#include <numeric>
#include <ranges>

#include "tables/FosterSlotTableItem.h"
#include "tables/FosterStairTableItem.h"
#include "tables/FragmentTableItem.h"
#include "tables/HeroAwakenTableItem.h"
#include "tables/HeroTupoTableItem.h"
#include "tables/MasteryTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/hero_advanceTableItem.h"
#include "tables/hero_levelsTableItem.h"

namespace Ostra::rules {

namespace {

void add(std::vector<Price>& to, Price price) {
  const auto same = std::ranges::find(to, price.type, &Price::type);
  if (same == to.end())
    to.push_back(std::move(price));
  else
    same->num += price.num;
}

}  // namespace

const std::vector<RecruitOffer>& recruitOffers() {
  static const std::vector<RecruitOffer> all = {
      {HeroRecruitKind::Normal, {"Ite", "Ite_trainhero_1", 1}, "HERO_MIDTIME", "midTime", 3, 4, true, ""},
      {HeroRecruitKind::Large, {"Ite", "Ite_trainhero_2", 1}, "HERO_LARGETIME", "largeTime", 4, 5, true, ""},
      {HeroRecruitKind::Preferential, {"Gem", "Gem", 0}, "", "", 3, 5, false, "TrainHeroSmallDailyTimes"},
      {HeroRecruitKind::Soul, {"Tok", "Tok_1", 2000}, "", "", 4, 5, false, "vipWuhunSummonTimes"},
  };
  return all;
}

const RecruitOffer* recruitOffer(HeroRecruitKind kind) {
  const auto found = std::ranges::find(recruitOffers(), kind, &RecruitOffer::kind);
  return found == recruitOffers().end() ? nullptr : &*found;
}

void HeroUpgrade::apply(HeroProgress& hero) const {
  switch (kind) {
    case Level: ++hero.level; break;
    case Star: ++hero.stars; break;
    case Breakthrough: ++hero.breakthroughs; break;
    case Awakening: ++hero.awakenings; break;
    case FosterSlot: hero.fostered.insert(which); break;
    case FosterStair:
      ++hero.fosterStair;
      hero.fostered.clear();
      break;
    case Mastery: ++hero.masteries[which]; break;
    case Potential: ++hero.draws; break;
  }
}

NextUpgrade HeroUpgradeRules::next(const HeroProgress& hero, const HeroUpgrade& upgrade) const {
  switch (upgrade.kind) {
    case HeroUpgrade::Level: return level(hero);
    case HeroUpgrade::Star: return star(hero);
    case HeroUpgrade::Breakthrough: return breakthrough(hero);
    case HeroUpgrade::Awakening: return awakening(hero);
    case HeroUpgrade::FosterSlot: return fosterSlot(hero, upgrade.which);
    case HeroUpgrade::FosterStair: return fosterStair(hero);
    case HeroUpgrade::Mastery: return mastery(hero, upgrade.which, upgrade.price);
    case HeroUpgrade::Potential: return potential(hero);
  }
  return {};
}

int32_t HeroUpgradeRules::global(std::string_view name) const {
  const auto* const row = tables_.get<globalsTableItem>().find(name);
  return row ? row->NumberValue : 0;
}

const hero_advanceTableItem* HeroUpgradeRules::atStar(const heroTableItem& kind, int32_t star) const {
  return tables_.get<hero_advanceTableItem>().find(fmt::format("{}{}", kind.Quality, star));
}

NextUpgrade HeroUpgradeRules::level(const HeroProgress& hero) const {
  const int32_t level = hero.level + 1;
  const auto* const row = tables_.get<hero_levelsTableItem>().find(std::to_string(level));
  if (!row || level > global("HERO_LEVEL_MAX")) return {};
  UpgradeTerms terms{.price = {{"Tok", hero.kind->LevelExp, row->GetQualityExpByIndex(hero.kind->Quality)}},
      .cityLevel = row->CityLevel};
  // Each star raises the maximum level. Finds the fewest stars that allow the next level.
  for (; terms.stars <= hero.kind->AdvanceLimit; ++terms.stars)
    if (const auto* const star = atStar(*hero.kind, terms.stars); star && level <= star->MaxLevel) return terms;
  return {};
}

NextUpgrade HeroUpgradeRules::star(const HeroProgress& hero) const {
  const auto *const now = atStar(*hero.kind, hero.stars), *const next = atStar(*hero.kind, hero.stars + 1);
  if (hero.stars >= hero.kind->AdvanceLimit || !now || !next) return {};
  return UpgradeTerms{.price = pricesOf(tables_, now->ReqID), .level = next->ReqLevel};
}

NextUpgrade HeroUpgradeRules::breakthrough(const HeroProgress& hero) const {
  const auto* const row =
      tables_.get<HeroTupoTableItem>().find(std::to_string(hero.kind->Quality * 10 + hero.breakthroughs + 1));
  if (!hero.kind->IsTupo || !row) return {};
  return UpgradeTerms{.price = {{"Tok", row->CostType, row->CostNum}}, .stars = row->ReqStar};
}

NextUpgrade HeroUpgradeRules::awakening(const HeroProgress& hero) const {
  const auto* const row = tables_.get<HeroAwakenTableItem>().find(
      fmt::format("HeroAwaken_{}_{}", hero.kind->AwakenTypeNum, hero.awakenings + 1));
  if (!hero.kind->IsAwaken || hero.awakenings >= hero.kind->AwakenMaxLevel || !row) return {};
  UpgradeTerms terms{.price = pricesOf(tables_, row->CostReq), .level = row->HeroLevel};
  terms.price.push_back({"Fra", hero.kind->Fragment, row->CostFraNum});
  terms.price.push_back({"Res", "Gold", row->CostResNum});
  return terms;
}

NextUpgrade HeroUpgradeRules::mastery(const HeroProgress& hero, const std::string& key, MasteryPrice price) const {
  const auto* const row = tables_.get<MasteryTableItem>().find(key);
  const auto learnt = hero.masteries.find(key);
  if (!row || learnt == hero.masteries.end() || learnt->second >= global("MASTERY_MAX_LEVEL")) return {};
  UpgradeTerms terms{.level = std::max(global("MASTERY_HERO_LEVELS"), learnt->second + 1)};
  switch (price) {
    case MasteryPrice::Book: {
      terms.price = pricesOf(tables_, row->CostReq1);
      // The columns Rate1_0 to Rate1_100 contain the chances of success at level 0, 10, 20 and so on.
      const Value chance = row->GetValue(fmt::format("Rate1_{}", std::min(learnt->second / 10 * 10, 100)));
      terms.chance = chance.as<float>();
      return terms;
    }
    case MasteryPrice::Gems: terms.price = pricesOf(tables_, row->CostReq2); return terms;
    case MasteryPrice::Experience:
      terms.masteryExperience = std::clamp(hero.masteryExperience, 0, row->CostMasteryExp);
      terms.price = {{"Tok", "Tok_Mastery", row->CostMasteryExp - terms.masteryExperience}};
      return terms;
  }
  return {};
}

int32_t HeroUpgradeRules::masteryExperienceNeeded(const HeroProgress& hero) const {
  int32_t lowest = std::numeric_limits<int32_t>::max(), needed = 0;
  for (const auto& [key, level] : hero.masteries) {
    const NextUpgrade terms = mastery(hero, key, MasteryPrice::Experience);
    if (!terms || terms->level > hero.level || level >= lowest) continue;
    lowest = level;
    needed = terms->masteryExperience + terms->price.front().num;
  }
  return needed;
}

int32_t HeroProgress::masteryLevels() const {
  const auto levels = masteries | std::views::values;
  return std::accumulate(levels.begin(), levels.end(), 0);
}

int32_t HeroProgress::spentPotential() const {
  const auto points = potential | std::views::values;
  return std::accumulate(points.begin(), points.end(), 0);
}

int32_t HeroUpgradeRules::potentialLeft(const HeroProgress& hero) const {
  const auto* const row = tables_.get<hero_levelsTableItem>().find(std::to_string(hero.level));
  const Value points =
      row ? row->GetValue(fmt::format("Potential{}{}", hero.kind->PotentialType, hero.kind->Quality)) : Value();
  return (points ? points.as<int32_t>() : 0) - hero.spentPotential();
}

NextUpgrade HeroUpgradeRules::potential(const HeroProgress& hero) const {
  if (potentialLeft(hero) < 1) return {};
  return UpgradeTerms{.price = pricesOf(tables_, "req_hero_potential")};
}

NextUpgrade HeroUpgradeRules::fosterSlot(const HeroProgress& hero, const std::string& slot) const {
  const auto* const row = tables_.get<FosterSlotTableItem>().find(
      fmt::format("FosterSlot_{}_{}_{}", hero.kind->FosterTypeNum, hero.fosterStair, slot));
  if (!row || hero.fostered.contains(slot)) return {};
  return UpgradeTerms{.price = {{row->CostType, row->CostCodename, row->CostNum}}, .level = row->HeroLevel};
}

NextUpgrade HeroUpgradeRules::fosterStair(const HeroProgress& hero) const {
  const auto* const row = tables_.get<FosterStairTableItem>().find(
      fmt::format("FosterStair_{}_{}", hero.kind->FosterTypeNum, hero.fosterStair + 1));
  if (!row || hero.fosterStair >= hero.kind->FosterStairMax || hero.fostered.size() < HeroProgress::kFosterSlots)
    return {};
  return UpgradeTerms{.price = pricesOf(tables_, row->CostReq), .level = row->HeroLevel};
}

// --- Refunds.

std::optional<HeroUpgradeRules::Refund> HeroUpgradeRules::rebirth(const HeroProgress& hero, Rebirth part) const {
  Refund given;
  // Repeats the upgrades of this part on a new hero, and adds the price of each to the refund.
  HeroProgress again{.kind = hero.kind};
  const auto upgrade = [&](const HeroUpgrade& upgrade) {
    if (const NextUpgrade terms = next(again, upgrade))
      for (const Price& price : terms->price) add(given.back, price);
    upgrade.apply(again);
  };
  const auto fill = [&](const std::set<std::string>& slots) {
    for (const std::string& slot : slots) upgrade({HeroUpgrade::FosterSlot, slot});
  };
  switch (part) {
    case Rebirth::Level: {
      while (again.level < hero.level) upgrade({HeroUpgrade::Level});
      const auto* const row = tables_.get<hero_levelsTableItem>().find(std::to_string(hero.level));
      given.gems = row ? row->RebornGemNum : 0;
      break;
    }
    case Rebirth::Foster: {
      if (hero.fosterStair == 0) return {};  // the few items in the slots are worth less than the price in gems
      while (again.fosterStair < hero.fosterStair) {
        fill({"1", "2", "3", "4", "5"});
        upgrade({HeroUpgrade::FosterStair});
      }
      fill(hero.fostered);
      const auto* const row = tables_.get<FosterStairTableItem>().find(
          fmt::format("FosterStair_{}_{}", hero.kind->FosterTypeNum, hero.fosterStair));
      given.gems = row ? row->RebornGemNum : 0;
      break;
    }
    case Rebirth::Mastery:
      for (const auto& [key, level] : hero.masteries) {
        const auto* const row = tables_.get<MasteryTableItem>().find(key);
        again.masteries[key] = 0;
        while (again.masteries[key] < level) upgrade({HeroUpgrade::Mastery, key});
        given.gems += row ? level * row->RebornGemNum : 0;
      }
      break;
    case Rebirth::Potential: {
      again.level = hero.level;
      while (again.draws < hero.draws) upgrade({HeroUpgrade::Potential});
      const auto* const row = tables_.get<hero_levelsTableItem>().find(std::to_string(hero.level));
      given.gems = row ? row->RebornGemNum : 0;
      break;
    }
    case Rebirth::Breakthrough: {
      while (again.breakthroughs < hero.breakthroughs) upgrade({HeroUpgrade::Breakthrough});
      const auto* const row =
          tables_.get<HeroTupoTableItem>().find(std::to_string(hero.kind->Quality * 10 + hero.breakthroughs));
      given.gems = row ? row->RebornGemNum : 0;
      break;
    }
  }
  if (given.back.empty()) return {};
  return given;
}

std::vector<Price> HeroUpgradeRules::dismissal(const heroTableItem& kind) const {
  const auto* const whole = tables_.get<FragmentTableItem>().find(kind.Fragment);
  std::vector<Price> back;
  for (int32_t i = 0; whole && i < kind.DecomposeReturnCount(); ++i) {
    const std::string type = kind.GetDecomposeReturnByIndex(i);
    const int32_t num = toInt(static_cast<float>(whole->Num) * kind.GetDecomposeReturnChanceByIndex(i));
    if (num > 0) back.push_back({type.substr(0, 3), type, num});
  }
  return back;
}

const MemberTable<HeroProgress> kHeroProgress = Members<&HeroProgress::kind, &HeroProgress::level, &HeroProgress::stars,
    &HeroProgress::breakthroughs, &HeroProgress::awakenings, &HeroProgress::fosterStair, &HeroProgress::fostered,
    &HeroProgress::masteries, &HeroProgress::potential, &HeroProgress::draws, &HeroProgress::masteryExperience,
    &HeroProgress::spentPotential>{};

}  // namespace Ostra::rules
