#include "../Handlers.h"
#include "Heroes.h"
#include "Tasks.h"
#include "rules/Daily.h"
#include "rules/JobTimes.h"
#include "tables/heroTableItem.h"

// Recruits heroes at the tavern.
namespace Ostra {

namespace {

void requireDailyLimit(City& city, const rules::RecruitOffer& option, int32_t today) {
  if (!rules::mayRecruit(city.tables, option, city.vipLevel(), today))
    throw Refusal("The daily limit for this kind of recruiting is reached");
}

JsonObject& timesOf(City& city, std::string_view name) {
  Json& times = city.stored[field::kRecruited].as_object()[name];
  if (!times.is_object()) times = {{key::kCodeName, name}, {key::kAllRecruits, 0}, {key::kRecruitsToday, 0}};
  return times.get_object();
}

// Selects a random hero. Each level of quality makes a hero four times rarer.
std::string randomHero(City& city, const rules::RecruitOffer& option, Random& chance) {
  std::vector<std::string> candidates;
  for (const heroTableItem& hero : city.tables.get<heroTableItem>())
    if (hero.IsShow == 1 && hero.Quality >= option.lowest && hero.Quality <= option.highest)
      candidates.insert(candidates.end(), size_t{1} << (option.highest - hero.Quality) * 2, hero.ListID);
  if (candidates.empty()) throw Error("No row of hero.tsv fits this kind of recruiting");
  return candidates[static_cast<size_t>(chance.whole(0, static_cast<int32_t>(candidates.size())))];
}

// Adds the heroes. If a hero has the highest quality, all online players of the server get a message.
JsonArray addHeroes(City& city, const City::Prices& heroes) {
  constexpr int32_t kRarest = 5;
  std::string names;
  for (const rules::Price& hero : heroes)
    if (const auto* const row = city.tables.get<heroTableItem>().find(hero.type); row->Quality >= kRarest)
      names += (names.empty() ? "" : "、") + city.text(row->NameTextID);
  if (!names.empty()) city.announce("UI_News_Recruit", names);
  return city.gain(heroes);
}

const rules::RecruitOffer& recruitingOf(City& city, HeroRecruitKind kind, int32_t heroes) {
  const rules::RecruitOffer* const option = rules::recruitOffer(kind);
  if (!option || (heroes > 1 && !option->isInTens))
    throw Refusal("The kind {} of recruiting doesn't exist for this number of heroes", static_cast<int32_t>(kind));
  city.requireRoom({{"Her", "", heroes}});
  return *option;
}

JsonArray recruit(City& city, const C2S_Trainhero_Train_Hero& asked) {
  const rules::RecruitOffer& option = recruitingOf(city, asked.kind, 1);
  JsonObject& tavern = city.building("TrainHero");
  if (asked.isFree) {
    if (!*option.pause) throw Refusal("This kind of recruiting is never free");
    const WallTime last = fromMs(attribute(tavern, option.lastFree));
    if (!city.isOver(last + std::chrono::seconds(city.global(option.pause))))
      throw Refusal("The next free recruit isn't available yet");
    setAttribute(tavern, option.lastFree, toMs(city.now));
  } else if (option.voucher.num == 0) {
    const auto taken = static_cast<int32_t>(attribute(tavern, "smallDayCount"));
    requireDailyLimit(city, option, taken);
    city.payGems(
        rules::nextPrice(city.global("TRAIN_HERO_SMALL_NUM"), city.global("TRAIN_HERO_SMALL_COUNT_ADD"), taken));
    setAttribute(tavern, "smallDayCount", taken + 1);
  } else {
    if (option.kind == HeroRecruitKind::Soul) {
      JsonObject& times = timesOf(city, "Train_Req_Times");
      const int32_t today = number(times, key::kRecruitsToday);
      requireDailyLimit(city, option, today);
      times[key::kRecruitsToday] = today + 1;
    }
    city.pay({option.voucher});
  }
  countBountyAction(city, BountyAction::Recruit);
  Random chance = city.randomNumbers();
  return addHeroes(city, {{"Her", randomHero(city, option, chance), 1}});
}

JsonArray recruitTen(City& city, const C2S_Trainhero_Train_Hero_10& asked) {
  constexpr int32_t kTen = 10;
  const rules::RecruitOffer& option = recruitingOf(city, asked.kind, kTen);
  city.pay({{option.voucher.catalog, option.voucher.type, option.voucher.num * kTen}});
  countBountyAction(city, BountyAction::Recruit, kTen);
  Random chance = city.randomNumbers();
  City::Prices heroes;
  for (int32_t i = 0; i < kTen; ++i) heroes.push_back({"Her", randomHero(city, option, chance), 1});
  return addHeroes(city, heroes);
}

const Handlers kRecruits = {recruit, recruitTen};

}  // namespace
}  // namespace Ostra
