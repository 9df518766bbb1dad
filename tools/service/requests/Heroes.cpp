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
  const auto* const kind = city.tables.get<heroTableItem>().find(jsonText(hero.at("codeName")));
  if (!kind) throw Refusal("Unknown hero '{}'", jsonText(hero.at("codeName")));
  rules::HeroProgress state{.kind = kind,
      .level = levelOf(hero),
      .stars = number(hero, "advanceCount"),
      .breakthroughs = number(hero, "tupoCount"),
      .awakenings = number(hero, "awakenCount"),
      .fosterStair = number(hero, "fosterStair")};
  for (const auto& slot : hero.at("fosterSlot").as_object())
    if (slot.value().as_bool()) state.fostered.insert(slot.key());
  for (const auto& mastery : hero.at("masteryMap").as_object())
    state.masteries[mastery.key()] = number(mastery.value().as_object(), "level");
  for (const auto& points : hero.at("potentialMap").as_object())
    state.potential[points.key()] = points.value().to_number<int32_t>();
  state.draws = number(hero, "refreshPotentialCount");
  return state;
}

namespace {

// Potential points that were drawn for a hero, until the player accepts or declines them.
constexpr const char* kDrawn = "drawnPotential";

void storeState(JsonObject& hero, const rules::HeroProgress& state) {
  hero["level"] = state.level;
  hero["advanceCount"] = state.stars;
  hero["tupoCount"] = state.breakthroughs;
  hero["awakenCount"] = state.awakenings;
  hero["fosterStair"] = state.fosterStair;
  hero["refreshPotentialCount"] = state.draws;
  for (auto& slot : hero["fosterSlot"].as_object()) slot.value() = state.fostered.contains(slot.key());
  for (const auto& [key, level] : state.masteries) hero["masteryMap"].as_object()[key] = {{"level", level}};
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
    if (!city.tryUpgrade(step)) break;
    rise.apply(state);
  }
  storeState(raised, state);
  if (rise.kind == rules::HeroUpgrade::Level) countBountyAction(city, BountyAction::UpgradeHero, risen);
  return risen == times;
}

}  // namespace

void addFightExperience(City& city, int32_t experience) {
  const rules::HeroUpgradeRules growth(city.tables);
  const JsonArray& lineup = listIn(groupIn(city.stored, field::kAttackers), "lineupHeros");
  for (Json& each : city.heroes()) {
    const auto isThisHero = [&](const Json& place) { return place.at("heroId") == each.at("instanceId"); };
    if (std::ranges::none_of(lineup, isThisHero)) continue;
    JsonObject& hero = each.as_object();
    completeHero(city.tables, hero);
    rules::HeroProgress state = stateOf(city, hero);
    hero["masteryExp"] = growth.spendMasteryExperience(state, number(hero, "masteryExp") + experience);
    storeState(hero, state);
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

// Distributes the hero's free potential points among random stats. Each stat gets several points at a time, so that the
// results differ more.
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
    drawn[stat] = number(drawn, stat) + some;
  }
  drawer[kDrawn] = drawn;
  return drawn;
}

void usePotential(City& city, const C2S_Hero_Potential_UseOrNot& asked) {
  JsonObject& drawer = city.hero(asked.heroId);
  const Json drawn = drawer.contains(kDrawn) ? drawer.at(kDrawn) : Json(JsonObject());
  drawer.erase(kDrawn);
  if (!asked.isUsed) return;
  JsonObject& held = drawer["potentialMap"].as_object();
  for (const auto& points : drawn.as_object())
    held[points.key()] = number(held, points.key()) + points.value().to_number<int32_t>();
  if (drawn.as_object().empty() || rules::HeroUpgradeRules(city.tables).potentialLeft(stateOf(city, drawer)) < 0)
    throw Refusal("The hero {} has no new potential to accept", asked.heroId);
}

// --- Refunds.

JsonArray resetHero(City& city, const C2S_Trainhero_Train_Hero_Rebirth& asked) {
  JsonObject& reborn = city.hero(asked.heroId);
  const auto given =
      rules::HeroUpgradeRules(city.tables).rebirth(stateOf(city, reborn), static_cast<rules::Rebirth>(asked.kind));
  if (!given) throw Refusal("The hero {} can't have a rebirth of type {}", asked.heroId, asked.kind);
  city.payGems(given->gems);
  const auto forget = [&reborn](std::initializer_list<const char*> parts) {
    for (const char* const part : parts) reborn.erase(part);
  };
  switch (static_cast<rules::Rebirth>(asked.kind)) {
    case rules::Rebirth::Level: reborn["level"] = 1; break;
    case rules::Rebirth::Foster: forget({"fosterStair", "fosterSlot"}); break;
    case rules::Rebirth::Mastery: forget({"masteryMap"}); break;
    case rules::Rebirth::Potential: forget({"potentialMap", "refreshPotentialCount", kDrawn}); break;
    case rules::Rebirth::Breakthrough: forget({"tupoCount"}); break;
  }
  completeHero(city.tables, reborn);
  return city.gain(given->back);
}

JsonArray dismiss(City& city, const C2S_Trainhero_Train_Hero_Resolve& asked) {
  const JsonObject& dismissed = city.hero(asked.heroId);
  const rules::HeroProgress state = stateOf(city, dismissed);
  constexpr const char* kLineups[] = {"attackStatus", "defense1Status", "arenaStatus"};
  const bool isLinedUp =
      std::ranges::any_of(kLineups, [&](const char* status) { return number(dismissed, status) == 1; });
  const auto isFilled = [&](const char* slots) {
    return std::ranges::any_of(dismissed.at(slots).as_array(), [](const Json& id) { return id != 0; });
  };
  if (!state.kind->IsDecompose || !rules::canBeDismissed({.level = state.level,
                                      .stars = state.stars,
                                      .awakenings = state.awakenings,
                                      .isLocked = number(dismissed, "isLock") == 1,
                                      .hasSoldiers = isFilled("supportUnitIds"),
                                      .hasEquipment = isFilled("equipmentIds"),
                                      .isLinedUp = isLinedUp}))
    throw Refusal("The hero {} can't be dismissed", asked.heroId);
  const std::string codeName = jsonText(dismissed.at("codeName"));
  eraseIf(city.heroes(), [&](const Json& hero) { return hero.at("instanceId") == asked.heroId; });
  quitDrill(city, asked.heroId);
  city.tellRemoval("Her", codeName, asked.heroId);
  countBountyAction(city, BountyAction::Sacrifice);
  return city.gain(rules::HeroUpgradeRules(city.tables).dismissal(*state.kind));
}

void lock(City& city, const C2S_Trainhero_Train_Hero_Lock& asked) {
  city.hero(asked.heroId)["isLock"] = asked.isLocked ? 1 : 0;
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
