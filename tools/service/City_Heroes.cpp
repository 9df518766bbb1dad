#include <algorithm>

#include "City.h"
#include "rules/Waits.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/Feat_talentTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/heroTableItem.h"
#include "tables/hero_advanceTableItem.h"
#include "tables/hero_levelsTableItem.h"

namespace Ostra {

namespace {

// What a recruit costs that isn't free, and when the next one is.
struct Recruit {
  HeroRecruitKind kind;
  const char* item;
  const char* last;      // attribute of the tavern
  const char* interval;  // of globals
};
constexpr Recruit kRecruits[] = {
    {HeroRecruitKind::Normal, "Ite_trainhero_1", "midTime", "HERO_MIDTIME"},
    {HeroRecruitKind::Large, "Ite_trainhero_2", "largeTime", "HERO_LARGETIME"},
};

const Recruit& recruitOf(HeroRecruitKind kind) {
  const auto found = std::ranges::find(kRecruits, kind, &Recruit::kind);
  if (found == std::end(kRecruits)) throw Refusal("There is no recruit of kind {}", static_cast<int32_t>(kind));
  return *found;
}

}  // namespace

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

// ---- Who comes

// The finer a hero, the rarer.
std::string City::anyHero(Random& chance) {
  constexpr int32_t kFinest = 7;
  std::vector<std::string> hat;
  for (const heroTableItem& hero : tables_.get<heroTableItem>())
    if (hero.IsShow == 1) hat.insert(hat.end(), 1u << std::clamp(kFinest - hero.Quality, 0, kFinest), hero.ListID);
  if (hat.empty()) throw Error("The table hero has nobody to show");
  return hat[static_cast<size_t>(chance.whole(0, static_cast<int32_t>(hat.size())))];
}

void City::recruit(const C2S_Trainhero_Train_Hero& asked) {
  JsonObject& tavern = building("TrainHero");
  if (static_cast<int32_t>(listIn(tavern, "heros").size()) >= row("TrainHero", 1).HousingSpace)
    throw Refusal("The tavern is full");
  const auto global = [&](const char* name) { return tables_.get<globalsTableItem>().find(name)->NumberValue; };
  if (asked.kind == HeroRecruitKind::Preferential) {
    const auto taken = static_cast<int32_t>(attribute(tavern, "smallDayCount"));
    pay({{"Gem", "Gem",
        rules::nextPrice(global("TRAIN_HERO_SMALL_NUM"), global("TRAIN_HERO_SMALL_COUNT_ADD"), taken)}});
    setAttribute(tavern, "smallDayCount", taken + 1);
  } else {
    const Recruit& kind = recruitOf(asked.kind);
    if (asked.isFree) {
      const WallTime last = fromMs(attribute(tavern, kind.last));
      if (rules::secondsToFree(last, request_.time, global(kind.interval)) >= 1) throw Refusal("Nobody comes for free");
      setAttribute(tavern, kind.last, toMs(request_.time));
    } else {
      pay({{"Ite", kind.item, 1}});
    }
  }
  Random chance(static_cast<uint64_t>(toMs(request_.time)));
  data_ = gain({{"Her", anyHero(chance), 1}});
}

void City::recruitTen(const C2S_Trainhero_Train_Hero_10& asked) {
  constexpr int32_t kTen = 10;
  if (static_cast<int32_t>(listIn(building("TrainHero"), "heros").size()) + kTen > row("TrainHero", 1).HousingSpace)
    throw Refusal("The tavern is full");
  pay({{"Ite", recruitOf(asked.kind).item, kTen}});
  Random chance(static_cast<uint64_t>(toMs(request_.time)));
  std::vector<Need> heroes;
  for (int32_t i = 0; i < kTen; ++i) heroes.push_back({"Her", anyHero(chance), 1});
  data_ = gain(heroes);
}

// ---- Who grows

void City::train(const C2S_Trainhero_Train_Hero_Upgrade& asked) {
  JsonObject& trained = hero(asked.heroId);
  const heroTableItem* const kind = tables_.get<heroTableItem>().find(jsonText(trained["codeName"]));
  const auto* const star = kind ? tables_.get<hero_advanceTableItem>().find(
                                      fmt::format("{}{}", kind->Quality, number(trained, "advanceCount")))
                                : nullptr;
  if (!star || asked.levels < 1) throw Refusal("The hero {} can't be trained", asked.heroId);
  const int32_t reached = levelOf(trained) + std::min(asked.levels, star->MaxLevel);
  int64_t price = 0;
  for (int32_t level = levelOf(trained) + 1; level <= reached; ++level) {
    const auto* const step = tables_.get<hero_levelsTableItem>().find(std::to_string(level));
    if (!step || level > star->MaxLevel || step->CityLevel > number(city_, "level"))
      throw Refusal("The hero {} can't reach level {} yet", asked.heroId, level);
    price += step->GetQualityExpByIndex(kind->Quality);
  }
  pay({{"Tok", std::string(kind->LevelExp), toInt(static_cast<double>(price))}});
  trained["level"] = reached;
}

void City::addStar(const C2S_Trainhero_Train_Hero_Advanced& asked) {
  JsonObject& raised = hero(asked.heroId);
  const heroTableItem* const kind = tables_.get<heroTableItem>().find(jsonText(raised["codeName"]));
  const int32_t stars = number(raised, "advanceCount");
  const auto* const step =
      kind ? tables_.get<hero_advanceTableItem>().find(fmt::format("{}{}", kind->Quality, stars)) : nullptr;
  if (!step || stars >= kind->AdvanceLimit || step->ReqLevel > levelOf(raised))
    throw Refusal("The hero {} takes no star yet", asked.heroId);
  pay(needs(step->ReqID));
  pay({{"Fra", std::string(kind->Fragment), step->FragmentNum}});
  raised["advanceCount"] = stars + 1;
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
