#include "../Handlers.h"
#include "Heroes.h"
#include "Tasks.h"
#include "rules/Daily.h"
#include "rules/JobTimes.h"
#include "tables/heroTableItem.h"

// Recruits heroes at the tavern.
namespace Ostra {

namespace {

void needMoreToday(City& city, const rules::Recruiting& way, int32_t today) {
  if (!rules::mayRecruit(city.tables, way, city.vipLevel(), today))
    throw Refusal("The daily limit for this kind of recruiting is reached");
}

JsonObject& timesOf(City& city, std::string_view name) {
  Json& times = city.kept[field::kRecruited].as_object()[name];
  if (!times.is_object()) times = {{"codeName", name}, {"allTimes", 0}, {"dailyTimes", 0}};
  return times.get_object();
}

// Selects a random hero. Each higher quality is four times rarer.
std::string anyHero(City& city, const rules::Recruiting& way, Random& chance) {
  std::vector<std::string> candidates;
  for (const heroTableItem& hero : city.tables.get<heroTableItem>())
    if (hero.IsShow == 1 && hero.Quality >= way.lowest && hero.Quality <= way.highest)
      candidates.insert(candidates.end(), size_t{1} << (way.highest - hero.Quality) * 2, hero.ListID);
  if (candidates.empty()) throw Error("The table hero has no hero for this kind of recruiting");
  return candidates[static_cast<size_t>(chance.whole(0, static_cast<int32_t>(candidates.size())))];
}

// Adds the heroes. If a hero has the highest quality, all players get a message.
JsonArray welcome(City& city, const City::Prices& heroes) {
  constexpr int32_t kRarest = 5;
  std::string names;
  for (const rules::Price& hero : heroes)
    if (const auto* const row = city.tables.get<heroTableItem>().find(hero.type); row->Quality >= kRarest)
      names += (names.empty() ? "" : "、") + city.text(row->NameTextID);
  if (!names.empty()) city.announce("UI_News_Recruit", names);
  return city.gain(heroes);
}

const rules::Recruiting& recruitingOf(City& city, HeroRecruitKind kind, int32_t heroes) {
  const rules::Recruiting* const way = rules::recruiting(kind);
  if (!way || (heroes > 1 && !way->isInTens))
    throw Refusal("Recruiting of type {} isn't possible here", static_cast<int32_t>(kind));
  city.needRoomFor({{"Her", "", heroes}});
  return *way;
}

JsonArray recruit(City& city, const C2S_Trainhero_Train_Hero& asked) {
  const rules::Recruiting& way = recruitingOf(city, asked.kind, 1);
  JsonObject& tavern = city.building("TrainHero");
  if (asked.isFree) {
    if (!*way.pause) throw Refusal("This kind of recruiting is never free");
    const WallTime last = fromMs(attribute(tavern, way.lastFree));
    if (rules::secondsToFree(last, city.now, city.global(way.pause)) >= 1)
      throw Refusal("The next free recruit isn't available yet");
    setAttribute(tavern, way.lastFree, toMs(city.now));
  } else if (way.voucher.num == 0) {
    const auto taken = static_cast<int32_t>(attribute(tavern, "smallDayCount"));
    needMoreToday(city, way, taken);
    city.payGems(
        rules::nextPrice(city.global("TRAIN_HERO_SMALL_NUM"), city.global("TRAIN_HERO_SMALL_COUNT_ADD"), taken));
    setAttribute(tavern, "smallDayCount", taken + 1);
  } else {
    if (way.kind == HeroRecruitKind::Soul) {
      JsonObject& times = timesOf(city, "Train_Req_Times");
      const int32_t today = number(times, "dailyTimes");
      needMoreToday(city, way, today);
      times["dailyTimes"] = today + 1;
    }
    city.pay({way.voucher});
  }
  countBountyAction(city, BountyAction::Recruit);
  Random chance = city.chance();
  return welcome(city, {{"Her", anyHero(city, way, chance), 1}});
}

JsonArray recruitTen(City& city, const C2S_Trainhero_Train_Hero_10& asked) {
  constexpr int32_t kTen = 10;
  const rules::Recruiting& way = recruitingOf(city, asked.kind, kTen);
  city.pay({{way.voucher.catalog, way.voucher.type, way.voucher.num * kTen}});
  countBountyAction(city, BountyAction::Recruit, kTen);
  Random chance = city.chance();
  City::Prices heroes;
  for (int32_t i = 0; i < kTen; ++i) heroes.push_back({"Her", anyHero(city, way, chance), 1});
  return welcome(city, heroes);
}

const Handlers kRecruits = {recruit, recruitTen};

}  // namespace
}  // namespace Ostra
