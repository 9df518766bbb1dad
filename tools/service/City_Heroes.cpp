#include <algorithm>

#include "City.h"
#include "rules/Waits.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/Feat_talentTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/vipPrivilegeTableItem.h"

namespace Ostra {

namespace {
constexpr const char* kDrawn = "drawnPotential";  // of a hero, until the player has made up his mind
}

int64_t City::attribute(const JsonObject& building, std::string_view name) const {
  if (const Json* const all = building.if_contains("att"))
    for (const Json& each : all->as_array())
      if (jsonText(each.at("codeName")) == name) return each.at("value").to_number<int64_t>();
  return 0;
}

void City::setAttribute(JsonObject& building, std::string_view name, Json value) {
  JsonArray& all = listIn(building, "att");
  eraseIf(all, [&](const Json& each) { return jsonText(each.at("codeName")) == name; });
  all.push_back({{"codeName", name}, {"value", std::move(value)}});
}

int32_t City::privilege(std::string_view name) {
  const std::string row = fmt::format("{}{}", name, number(city_["cityVipInfo"].as_object(), "vipLevel"));
  const auto* const found = tables_.get<vipPrivilegeTableItem>().find(row);
  return found ? found->ModifyValue : 0;
}

JsonObject& City::timesOf(std::string_view name) {
  Json& times = city_["propertyTimesMap"].as_object()[name];
  if (!times.is_object()) times = {{"codeName", name}, {"allTimes", 0}, {"dailyTimes", 0}};
  return times.get_object();
}

// ---- Who comes

// The finer a hero, the rarer.
std::string City::anyHero(const rules::Recruiting& way, Random& chance) {
  std::vector<std::string> hat;
  for (const heroTableItem& hero : tables_.get<heroTableItem>())
    if (hero.IsShow == 1 && hero.Quality >= way.lowest && hero.Quality <= way.highest)
      hat.insert(hat.end(), size_t{1} << (way.highest - hero.Quality) * 2, hero.ListID);
  if (hat.empty()) throw Error("Nobody of the table hero comes to be recruited");
  return hat[static_cast<size_t>(chance.whole(0, static_cast<int32_t>(hat.size())))];
}

const rules::Recruiting& City::recruitingOf(HeroRecruitKind kind, int32_t heroes) {
  const rules::Recruiting* const way = rules::recruiting(kind);
  if (!way || (heroes > 1 && !way->isInTens))
    throw Refusal("Nobody recruits in the way {}", static_cast<int32_t>(kind));
  needRoomFor(heroes);
  return *way;
}

void City::needRoomFor(int32_t heroes) {
  JsonObject& tavern = building("TrainHero");
  if (static_cast<int32_t>(listIn(tavern, "heros").size()) + heroes > rowOf(tavern).HousingSpace)
    throw Refusal("The tavern has no room for {} more", heroes);
}

void City::recruit(const C2S_Trainhero_Train_Hero& asked) {
  const rules::Recruiting& way = recruitingOf(asked.kind, 1);
  JsonObject& tavern = building("TrainHero");
  const auto global = [&](const char* name) { return tables_.get<globalsTableItem>().find(name)->NumberValue; };
  if (asked.isFree) {
    if (!*way.pause) throw Refusal("That way is never free");
    const WallTime last = fromMs(attribute(tavern, way.lastFree));
    if (rules::secondsToFree(last, request_.time, global(way.pause)) >= 1) throw Refusal("Nobody comes for free");
    setAttribute(tavern, way.lastFree, toMs(request_.time));
  } else if (way.voucher.num == 0) {
    const auto taken = static_cast<int32_t>(attribute(tavern, "smallDayCount"));
    if (taken >= privilege("TrainHeroSmallDailyTimes")) throw Refusal("No more of these today");
    pay({{"Gem", "Gem",
        rules::nextPrice(global("TRAIN_HERO_SMALL_NUM"), global("TRAIN_HERO_SMALL_COUNT_ADD"), taken)}});
    setAttribute(tavern, "smallDayCount", taken + 1);
  } else {
    if (way.kind == HeroRecruitKind::Soul) {
      JsonObject& times = timesOf("Train_Req_Times");
      const int32_t today = number(times, "dailyTimes");
      if (today >= privilege("vipWuhunSummonTimes")) throw Refusal("No more of these today");
      times["dailyTimes"] = today + 1;
    }
    pay(needs({way.voucher}));
  }
  Random chance(static_cast<uint64_t>(toMs(request_.time)));
  data_ = gain({{"Her", anyHero(way, chance), 1}});
}

void City::recruitTen(const C2S_Trainhero_Train_Hero_10& asked) {
  constexpr int32_t kTen = 10;
  const rules::Recruiting& way = recruitingOf(asked.kind, kTen);
  pay({{way.voucher.catalog, way.voucher.type, way.voucher.num * kTen}});
  Random chance(static_cast<uint64_t>(toMs(request_.time)));
  std::vector<Need> heroes;
  for (int32_t i = 0; i < kTen; ++i) heroes.push_back({"Her", anyHero(way, chance), 1});
  data_ = gain(heroes);
}

// ---- Who grows

void City::completeHero(JsonObject& hero) const {
  const auto* const kind = tables_.get<heroTableItem>().find(jsonText(hero["codeName"]));
  if (!kind) return;
  const auto have = [&hero](std::string_view key, Json value) {
    if (!hero.contains(key)) hero[key] = std::move(value);
  };
  JsonObject masteries;
  for (int32_t i = 0; i < kind->MasteryNum; ++i) masteries[kind->GetMasteryIDByIndex(i).view()] = {{"level", 0}};
  have("masteryMap", std::move(masteries));
  have("fosterSlot", {{"1", false}, {"2", false}, {"3", false}, {"4", false}, {"5", false}});
  have("potentialMap", {{"MaxHP", 0}, {"SecondAttack", 0}, {"Technique", 0}, {"SecondCityAttack", 0}, {"Defence", 0}});
  for (const char* const slots : {"supportUnitIds", "equipmentIds"}) have(slots, JsonArray(5, 0));
  for (const char* const count : {"advanceCount", "tupoCount", "awakenCount", "fosterStair", "isLock"}) have(count, 0);
  have("legionGrade", 1);
}

rules::HeroState City::stateOf(const JsonObject& hero) const {
  const auto* const kind = tables_.get<heroTableItem>().find(jsonText(hero.at("codeName")));
  if (!kind) throw Refusal("There is no hero {}", jsonText(hero.at("codeName")));
  rules::HeroState state{.kind = kind,
      .level = levelOf(hero),
      .stars = number(hero, "advanceCount"),
      .breakthroughs = number(hero, "tupoCount"),
      .awakenings = number(hero, "awakenCount"),
      .fosterStair = number(hero, "fosterStair")};
  for (const auto& slot : hero.at("fosterSlot").as_object())
    if (slot.value().as_bool()) state.fostered.insert(slot.key());
  for (const auto& mastery : hero.at("masteryMap").as_object())
    state.masteries[mastery.key()] = number(mastery.value().as_object(), "level");
  for (const auto& points : hero.at("potentialMap").as_object()) state.potential += points.value().to_number<int32_t>();
  state.draws = number(hero, "refreshPotentialCount");
  return state;
}

void City::keepState(JsonObject& hero, const rules::HeroState& state) {
  hero["level"] = state.level;
  hero["advanceCount"] = state.stars;
  hero["tupoCount"] = state.breakthroughs;
  hero["awakenCount"] = state.awakenings;
  hero["fosterStair"] = state.fosterStair;
  hero["refreshPotentialCount"] = state.draws;
  for (auto& slot : hero["fosterSlot"].as_object()) slot.value() = state.fostered.contains(slot.key());
  for (const auto& [key, level] : state.masteries) hero["masteryMap"].as_object()[key] = {{"level", level}};
}

void City::takeStep(const rules::NextStep& step, int32_t level, int32_t stars) {
  if (!step || !step->isOpen(number(city_, "level"), level, stars)) throw Refusal("It can't rise yet");
  pay(needs(step->price));
}

bool City::tryIt(const rules::NextStep& step) const {
  return Random(static_cast<uint64_t>(toMs(request_.time))).belowOne() < static_cast<double>(step->chance);
}

bool City::raise(int64_t heroId, const rules::Rise& rise, int32_t times) {
  JsonObject& raised = hero(heroId);
  rules::HeroState state = stateOf(raised);
  if (times < 1) throw Refusal("The hero {} can't rise {} times", heroId, times);
  for (int32_t i = 0; i < times; ++i) {
    const rules::NextStep step = growth().next(state, rise);
    takeStep(step, state.level, state.stars);
    if (!tryIt(step)) return false;
    rise.apply(state);
  }
  keepState(raised, state);
  return true;
}

void City::train(const C2S_Trainhero_Train_Hero_Upgrade& asked) {
  raise(asked.heroId, {rules::Rise::Level}, asked.levels);
}
void City::trainElsewhere(const C2S_Trainhero_Train_Hero_Upgrade_Majia& asked) {
  raise(asked.heroId, {rules::Rise::Level}, asked.levels);
  data_ = Attempt::kWorked;
}
void City::addStar(const C2S_Trainhero_Train_Hero_Advanced& asked) { raise(asked.heroId, {rules::Rise::Star}); }
void City::breakThrough(const C2S_Trainhero_Train_Hero_Tupo& asked) {
  raise(asked.heroId, {rules::Rise::Breakthrough});
}
void City::awaken(const C2S_Trainhero_Train_Hero_Awaken& asked) {
  raise(asked.heroId, {rules::Rise::Awakening}, asked.levels);
}
void City::foster(const C2S_Hero_FosterSlot_Lignten& asked) {
  raise(asked.heroId, {rules::Rise::FosterSlot, asked.slot});
}
void City::raiseFoster(const C2S_Hero_FosterStair_Upgrade& asked) { raise(asked.heroId, {rules::Rise::FosterStair}); }
void City::master(const C2S_Hero_Mastery_Upgrade& asked) {
  const auto price = static_cast<rules::MasteryPrice>(asked.type.size() == 1 ? asked.type[0] - '0' : 0);
  const bool worked = raise(asked.heroId, {rules::Rise::Mastery, asked.masteryKey, price}, asked.num);
  data_ = {{"state", worked ? Attempt::kWorked : Attempt::kFailed}};
}

// Points go in handfuls, so that draws differ.
void City::drawPotential(const C2S_Hero_Potential_Refresh& asked) {
  constexpr std::array kStats = {"MaxHP", "SecondAttack", "Technique", "SecondCityAttack", "Defence"};
  raise(asked.heroId, {rules::Rise::Potential});
  JsonObject& drawer = hero(asked.heroId);
  Random chance(static_cast<uint64_t>(toMs(request_.time)));
  JsonObject drawn;
  for (int32_t left = growth().potentialLeft(stateOf(drawer)), some = 0; left > 0; left -= some) {
    some = chance.whole(1, left / 2 + 2);
    const char* const stat = kStats[static_cast<size_t>(chance.whole(0, kStats.size()))];
    drawn[stat] = number(drawn, stat) + some;
  }
  drawer[kDrawn] = drawn;
  data_ = std::move(drawn);
}

void City::usePotential(const C2S_Hero_Potential_UseOrNot& asked) {
  JsonObject& drawer = hero(asked.heroId);
  const Json drawn = drawer.contains(kDrawn) ? drawer.at(kDrawn) : Json(JsonObject());
  drawer.erase(kDrawn);
  if (!asked.isUsed) return;
  JsonObject& held = drawer["potentialMap"].as_object();
  for (const auto& points : drawn.as_object())
    held[points.key()] = number(held, points.key()) + points.value().to_number<int32_t>();
  if (drawn.as_object().empty() || growth().potentialLeft(stateOf(drawer)) < 0)
    throw Refusal("The hero {} has no such potential", asked.heroId);
}

// ---- What a hero gives back

void City::beginAnew(const C2S_Trainhero_Train_Hero_Rebirth& asked) {
  JsonObject& reborn = hero(asked.heroId);
  const auto given = growth().rebirth(stateOf(reborn), static_cast<rules::Rebirth>(asked.kind));
  if (!given) throw Refusal("Nothing of the hero {} can begin anew in the way {}", asked.heroId, asked.kind);
  pay({{"Gem", "Gem", given->gems}});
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
  completeHero(reborn);
  data_ = gain(needs(given->back));
}

void City::dismiss(const C2S_Trainhero_Train_Hero_Resolve& asked) {
  const JsonObject& dismissed = hero(asked.heroId);
  const rules::HeroState state = stateOf(dismissed);
  constexpr const char* kLineups[] = {"attackStatus", "defense1Status", "arenaStatus"};
  const bool isLinedUp =
      std::ranges::any_of(kLineups, [&](const char* status) { return number(dismissed, status) == 1; });
  const auto isEmpty = [&](const char* slots) {
    return std::ranges::all_of(dismissed.at(slots).as_array(), [](const Json& id) { return id == 0; });
  };
  if (state.level > 1 || state.stars > 0 || state.awakenings > 0 || number(dismissed, "isLock") == 1 ||
      !isEmpty("supportUnitIds") || !isEmpty("equipmentIds") || isLinedUp || !state.kind->IsDecompose)
    throw Refusal("The hero {} is needed", asked.heroId);
  const std::string codeName = jsonText(dismissed.at("codeName"));
  eraseIf(
      listIn(building("TrainHero"), "heros"), [&](const Json& hero) { return hero.at("instanceId") == asked.heroId; });
  tellLoss("Her", codeName, asked.heroId);
  data_ = gain(needs(growth().dismissal(*state.kind)));
}

void City::lock(const C2S_Trainhero_Train_Hero_Lock& asked) { hero(asked.heroId)["isLock"] = asked.isLocked ? 1 : 0; }

// ---- What the player learns

void City::learn(const C2S_USEREXINFO_TALENT_LIGNTEN& asked) {
  Json& learnt = city_["userExInfoVO"].as_object()["featTalent"];
  if (!learnt.is_object()) learnt = JsonObject();
  const auto levelOfTalent = [&](std::string_view name) {
    const Json* const level = learnt.get_object().if_contains(name);
    return level ? std::stoi(jsonText(*level)) : 0;
  };
  const Feat_talentTableItem* next = nullptr;
  int32_t spent = 0;
  for (const Feat_talentTableItem& each : tables_.get<Feat_talentTableItem>()) {
    const int32_t level = levelOfTalent(each.Action);
    if (each.Level <= level) spent += each.Talent_cost;
    if (each.Action == asked.name && each.Level == level + 1) next = &each;
  }
  if (!next || std::to_string(next->Level) != asked.level || next->Feat_level > featLevel())
    throw Refusal("{} can't reach level {}", asked.name, asked.level);
  for (int32_t i = 0; i < Feat_talentTableItem::Unlock_talent_ID_Count(); ++i)
    if (const std::string_view first = next->GetUnlock_talent_ID_ByIndex(i);
        !first.empty() && levelOfTalent(first) < next->GetUnlock_talent_level_ByIndex(i))
      throw Refusal("{} comes before {}", first, asked.name);
  const auto* const feats = tables_.get<Feat_levelTableItem>().find(std::to_string(featLevel()));
  if (!feats || spent + next->Talent_cost > feats->TalentNum) throw Refusal("No talent points are left");
  pay(needs(next->Talent_cost_req));
  learnt.get_object()[asked.name] = asked.level;
}

void City::useLaw(const C2S_USEREXINFO_LAW_USE& asked) {
  constexpr int32_t kLaw = 2;
  JsonObject& more = city_["userExInfoVO"].as_object();
  const Feat_talentTableItem* const law = tables_.get<Feat_talentTableItem>().find(asked.law_name);
  const auto* const feats = tables_.get<Feat_levelTableItem>().find(std::to_string(featLevel()));
  const JsonObject* const learnt = more["featTalent"].if_object();
  const Json* const level = law && learnt ? learnt->if_contains(law->Action.view()) : nullptr;
  if (!level || law->Type != kLaw || jsonText(*level) != std::to_string(law->Level))
    throw Refusal("The law {} isn't known here", asked.law_name);
  const int32_t used = number(more, "lawDailyTimes");
  if (!feats || used >= feats->LawDailyTimes) throw Refusal("No more laws today");
  more["lawDailyTimes"] = used + 1;
  JsonArray& running = listIn(city_, "buffs");
  eraseIf(running, [&](const Json& buff) { return jsonText(buff.at("codename")) == law->Action.view(); });
  const int64_t start = toMs(request_.time);
  running.push_back({{"instanceId", static_cast<int64_t>(running.size()) + 1}, {"startTime", start},
      {"endTime", law->Time == -1 ? 0 : start + int64_t{law->Time} * 1000}, {"scope", "City"},
      {"codename", law->Action.view()}, {"buffId", law->Buff_ID.view()}});
}

}  // namespace Ostra
