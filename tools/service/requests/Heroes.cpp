#include "Heroes.h"

#include <algorithm>

#include "../Defaults.h"
#include "../Handlers.h"
#include "Arena.h"
#include "Tasks.h"
#include "rules/Dismissal.h"
#include "tables/heroTableItem.h"

// Upgrades of heroes, and refunds for them.
namespace Ostra {

rules::HeroProgress stateOf(const City& city, const JsonObject& hero) {
  const auto* const kind = city.tables.get<heroTableItem>().find(nameOf(hero));
  if (!kind) throw Refusal("Unknown hero '{}'", nameOf(hero));
  rules::HeroProgress state{.kind = kind,
      .level = levelOf(hero),
      .stars = number(hero, key::kStars),
      .breakthroughs = number(hero, key::kBreakthroughs),
      .awakenings = number(hero, key::kAwakenings),
      .fosterStair = number(hero, key::kFosterStair)};
  for (const auto& slot : hero.at(key::kFosterSlots).as_object())
    if (slot.value().as_bool()) state.fostered.insert(slot.key());
  for (const auto& mastery : hero.at(key::kMasteries).as_object())
    state.masteries[mastery.key()] = number(mastery.value(), key::kLevel);
  for (const auto& points : hero.at(key::kPotential).as_object())
    state.potential[points.key()] = points.value().to_number<int32_t>();
  state.draws = number(hero, key::kPotentialDraws);
  state.masteryExperience = number(hero, key::kMasteryExp);
  return state;
}

namespace {

void storeState(JsonObject& hero, const rules::HeroProgress& state) {
  hero[key::kLevel] = state.level;
  hero[key::kStars] = state.stars;
  hero[key::kBreakthroughs] = state.breakthroughs;
  hero[key::kAwakenings] = state.awakenings;
  hero[key::kFosterStair] = state.fosterStair;
  hero[key::kPotentialDraws] = state.draws;
  hero[key::kMasteryExp] = state.masteryExperience;
  for (auto& slot : hero[key::kFosterSlots].as_object()) slot.value() = state.fostered.contains(slot.key());
  for (const auto& [key, level] : state.masteries) hero[key::kMasteries].as_object()[key] = {{key::kLevel, level}};
}

// Upgrades a hero up to `times` times and stops at the first failure. Returns true if none failed.
bool upgradeHero(City& city, int64_t heroId, const rules::HeroUpgrade& rise, int32_t times = 1) {
  JsonObject& raised = city.hero(heroId);
  rules::HeroProgress state = stateOf(city, raised);
  if (times < 1) throw Refusal("The hero {} can't be upgraded {} times", heroId, times);
  int32_t risen = 0;
  for (; risen < times; ++risen) {
    const rules::NextUpgrade step = rules::HeroUpgradeRules(city.tables).next(state, rise);
    city.payUpgrade(step, state.level, state.stars);
    state.masteryExperience -= step->masteryExperience;
    if (!city.tryUpgrade(step)) break;
    rise.apply(state);
  }
  storeState(raised, state);
  if (rise.kind == rules::HeroUpgrade::Level) countBountyAction(city, BountyAction::UpgradeHero, risen);
  return risen == times;
}

}  // namespace

void addFightExperience(City& city, int32_t experience) {
  const JsonArray& lineup = listIn(groupIn(city.stored, field::kAttackers), key::kLineupHeroes);
  for (Json& each : city.heroes()) {
    const auto isThisHero = [&](const Json& place) { return place.at(key::kHeroId) == each.at(key::kId); };
    JsonObject& hero = each.as_object();
    if (std::ranges::any_of(lineup, isThisHero) && number(hero, key::kLevel) >= city.global("MASTERY_HERO_LEVELS"))
      addTo(hero, key::kMasteryExp, experience);
  }
}

namespace {

void train(City& city, const C2S_Trainhero_Train_Hero_Upgrade& asked) {
  upgradeHero(city, asked.heroId, {rules::HeroUpgrade::Level}, asked.levels);
}
Json trainForReviewers(City& city, const C2S_Trainhero_Train_Hero_Upgrade_Majia& asked) {
  upgradeHero(city, asked.heroId, {rules::HeroUpgrade::Level}, asked.levels);
  return UpgradeResult::kWorked;
}
void addStar(City& city, const C2S_Trainhero_Train_Hero_Advanced& asked) {
  upgradeHero(city, asked.heroId, {rules::HeroUpgrade::Star});
}
void breakThrough(City& city, const C2S_Trainhero_Train_Hero_Tupo& asked) {
  upgradeHero(city, asked.heroId, {rules::HeroUpgrade::Breakthrough});
}
void awaken(City& city, const C2S_Trainhero_Train_Hero_Awaken& asked) {
  upgradeHero(city, asked.heroId, {rules::HeroUpgrade::Awakening}, asked.levels);
}
void foster(City& city, const C2S_Hero_FosterSlot_Lignten& asked) {
  upgradeHero(city, asked.heroId, {rules::HeroUpgrade::FosterSlot, asked.slot});
}
void upgradeFoster(City& city, const C2S_Hero_FosterStair_Upgrade& asked) {
  upgradeHero(city, asked.heroId, {rules::HeroUpgrade::FosterStair});
}
Json upgradeMastery(City& city, const C2S_Hero_Mastery_Upgrade& asked) {
  const auto price = static_cast<rules::MasteryPrice>(asked.type.size() == 1 ? asked.type[0] - '0' : 0);
  const bool worked =
      upgradeHero(city, asked.heroId, {rules::HeroUpgrade::Mastery, asked.masteryKey, price}, asked.num);
  return {{"state", worked ? UpgradeResult::kWorked : UpgradeResult::kFailed}};
}

// Draws a random distribution of the hero's free potential points among the stats. The player can then accept it: see
// usePotential. The points are distributed in portions of random size, so that the results differ more.
Json drawPotential(City& city, const C2S_Hero_Potential_Refresh& asked) {
  constexpr std::array kStats = {"MaxHP", "SecondAttack", "Technique", "SecondCityAttack", "Defence"};
  upgradeHero(city, asked.heroId, {rules::HeroUpgrade::Potential});
  JsonObject& drawer = city.hero(asked.heroId);
  Random chance = city.randomNumbers();
  JsonObject drawn;
  for (int32_t left = rules::HeroUpgradeRules(city.tables).potentialLeft(stateOf(city, drawer)), some = 0; left > 0;
      left -= some) {
    some = chance.whole(1, left / 2 + 2);
    const char* const stat = kStats[static_cast<size_t>(chance.whole(0, kStats.size()))];
    addTo(drawn, JsonKey(stat), some);
  }
  drawer[key::kDrawnPotential] = drawn;
  return drawn;
}

void usePotential(City& city, const C2S_Hero_Potential_UseOrNot& asked) {
  JsonObject& drawer = city.hero(asked.heroId);
  const Json drawn = drawer.contains(key::kDrawnPotential) ? drawer.at(key::kDrawnPotential) : Json(JsonObject());
  drawer.erase(key::kDrawnPotential);
  if (!asked.isUsed) return;
  int32_t sum = 0;
  for (const auto& points : drawn.as_object()) sum += points.value().to_number<int32_t>();
  if (!rules::HeroUpgradeRules(city.tables).canAcceptPotential(stateOf(city, drawer), sum))
    throw Refusal("The hero {} can't accept {} new potential points", asked.heroId, sum);
  JsonObject& held = drawer[key::kPotential].as_object();
  for (const auto& points : drawn.as_object()) addTo(held, JsonKey(points.key()), points.value().to_number<int32_t>());
}

// --- Refunds.

JsonArray resetHero(City& city, const C2S_Trainhero_Train_Hero_Rebirth& asked) {
  JsonObject& reborn = city.hero(asked.heroId);
  const auto given =
      rules::HeroUpgradeRules(city.tables).rebirth(stateOf(city, reborn), static_cast<rules::Rebirth>(asked.kind));
  if (!given) throw Refusal("The hero {} can't have a rebirth of type {}", asked.heroId, asked.kind);
  city.payGems(given->gems);
  const auto forget = [&reborn](std::initializer_list<JsonKey> parts) {
    for (const JsonKey part : parts) reborn.erase(part);
  };
  switch (static_cast<rules::Rebirth>(asked.kind)) {
    case rules::Rebirth::Level: reborn[key::kLevel] = 1; break;
    case rules::Rebirth::Foster: forget({key::kFosterStair, key::kFosterSlots}); break;
    case rules::Rebirth::Mastery: forget({key::kMasteries}); break;
    case rules::Rebirth::Potential: forget({key::kPotential, key::kPotentialDraws, key::kDrawnPotential}); break;
    case rules::Rebirth::Breakthrough: forget({key::kBreakthroughs}); break;
  }
  completeHero(city.tables, reborn);
  return city.gain(given->back);
}

JsonArray dismiss(City& city, const C2S_Trainhero_Train_Hero_Resolve& asked) {
  const JsonObject& dismissed = city.hero(asked.heroId);
  const rules::HeroProgress state = stateOf(city, dismissed);
  constexpr JsonKey kLineups[] = {key::kIsAttacker, key::kIsDefender, key::kIsInArena};
  const bool isLinedUp = std::ranges::any_of(kLineups, [&](JsonKey status) { return number(dismissed, status) == 1; });
  const auto isFilled = [&](JsonKey slots) {
    return std::ranges::any_of(dismissed.at(slots).as_array(), [](const Json& id) { return id != 0; });
  };
  if (!state.kind->IsDecompose || !rules::canBeDismissed({.level = state.level,
                                      .stars = state.stars,
                                      .awakenings = state.awakenings,
                                      .isLocked = number(dismissed, key::kIsLocked) == 1,
                                      .hasSoldiers = isFilled(key::kSoldierSlots),
                                      .hasEquipment = isFilled(key::kGearSlots),
                                      .isLinedUp = isLinedUp}))
    throw Refusal("The hero {} can't be dismissed", asked.heroId);
  const std::string codeName = nameOf(dismissed);
  eraseIf(city.heroes(), [&](const Json& hero) { return hero.at(key::kId) == asked.heroId; });
  quitDrill(city, asked.heroId);
  city.tellRemoval("Her", codeName, asked.heroId);
  countBountyAction(city, BountyAction::Sacrifice);
  return city.gain(rules::HeroUpgradeRules(city.tables).dismissal(*state.kind));
}

void lock(City& city, const C2S_Trainhero_Train_Hero_Lock& asked) {
  city.hero(asked.heroId)[key::kIsLocked] = asked.isLocked ? 1 : 0;
}

const Handlers kHeroes = {
    train,
    trainForReviewers,
    addStar,
    breakThrough,
    awaken,
    foster,
    upgradeFoster,
    upgradeMastery,
    drawPotential,
    usePotential,
    resetHero,
    dismiss,
    lock,
};

}  // namespace
}  // namespace Ostra
