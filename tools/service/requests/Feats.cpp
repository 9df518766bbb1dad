#include "Feats.h"

#include "../Handlers.h"
#include "net/messages/Heroes.h"
#include "rules/Daily.h"
#include "tables/BuffTableItem.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/Feat_talentTableItem.h"

// Ranks, what is learnt with them, and the people's questions, each with two answers.
namespace Ostra {

void askQuestion(City& city) {
  constexpr int32_t kRewards = 6;  // rows of the table req
  JsonObject& more = city.kept[field::kWho].as_object();
  if (!listIn(more, "answer1Req").empty()) return;
  Random chance = city.chance();
  const int32_t first = chance.whole(0, kRewards), second = (first + chance.whole(1, kRewards)) % kRewards;
  for (const auto& [name, drawn] : {std::pair("answer1Req", first), std::pair("answer2Req", second)})
    more[name] = City::listed(city.prices(fmt::format("req_feat_event_{}", drawn + 1)));
}

namespace {

// --- Ranks.

JsonArray rise(City& city, const C2S_USEREXINFO_UPGRADE&) {
  const auto* const next = city.tables.get<Feat_levelTableItem>().find(std::to_string(city.featLevel() + 1));
  if (!next || next->Condition_CityLevel > city.level() || next->Condition_Honor > city.honour())
    throw Refusal("The player can't rise above rank {}", city.featLevel());
  city.refillPoints();
  city.kept[field::kWho].as_object()["featLevel"] = city.featLevel() + 1;
  return city.gain(next->Reward_Fixed);
}

JsonArray chooseReward(City& city, const C2S_USEREXINFO_REWARD& asked) {
  const auto* const rank = city.tables.get<Feat_levelTableItem>().find(asked.index);
  const int32_t choice = asked.select_index.size() == 1 ? asked.select_index[0] - '0' : 0;
  if (!rank || std::stoi(asked.index) > city.featLevel() || choice < 1 ||
      choice > Feat_levelTableItem::Reward_Select_Count())
    throw Refusal("Rank {} offers no choice {}", asked.index, asked.select_index);
  Json& chosen = city.kept[field::kWho].as_object()["feat"];
  if (!chosen.is_object()) chosen = JsonObject();
  if (chosen.get_object().contains(asked.index)) throw Refusal("Rank {} was rewarded before", asked.index);
  chosen.get_object()[asked.index] = asked.select_index;
  return city.gain(rank->GetReward_Select_ByIndex(choice - 1));
}

// --- Questions.

Json answerQuestion(City& city, const C2S_USEREXINFO_REWARD_GET& asked) {
  JsonObject& more = city.kept[field::kWho].as_object();
  if ((asked.select_index != "1" && asked.select_index != "2") || listIn(more, "answer1Req").empty())
    throw Refusal("Nobody asked for an answer {}", asked.select_index);
  city.pay("req_feat_event");
  const JsonArray bonus = listIn(more, asked.select_index == "1" ? "answer1Req" : "answer2Req");
  City::Prices won;
  for (const Json& entry : bonus)
    won.push_back({jsonText(entry.at("catalog")), jsonText(entry.at("type")), entry.at("num").to_number<int32_t>()});
  city.gain(won);
  more["answer1Req"] = more["answer2Req"] = JsonArray();
  askQuestion(city);
  return {{"answer1Req", more["answer1Req"]}, {"answer2Req", more["answer2Req"]}, {"req", bonus}};
}

// --- Talents and laws.

void learn(City& city, const C2S_USEREXINFO_TALENT_LIGNTEN& asked) {
  Json& learnt = city.kept[field::kWho].as_object()["featTalent"];
  if (!learnt.is_object()) learnt = JsonObject();
  const auto levelOfTalent = [&](std::string_view name) {
    const Json* const level = learnt.get_object().if_contains(name);
    return level ? std::stoi(jsonText(*level)) : 0;
  };
  const Feat_talentTableItem* next = nullptr;
  int32_t spent = 0;
  for (const Feat_talentTableItem& each : city.tables.get<Feat_talentTableItem>()) {
    const int32_t level = levelOfTalent(each.Action);
    if (each.Level <= level) spent += each.Talent_cost;
    if (each.Action == asked.name && each.Level == level + 1) next = &each;
  }
  if (!next || std::to_string(next->Level) != asked.level || next->Feat_level > city.featLevel())
    throw Refusal("{} can't reach level {}", asked.name, asked.level);
  for (int32_t i = 0; i < Feat_talentTableItem::Unlock_talent_ID_Count(); ++i)
    if (const std::string_view first = next->GetUnlock_talent_ID_ByIndex(i);
        !first.empty() && levelOfTalent(first) < next->GetUnlock_talent_level_ByIndex(i))
      throw Refusal("{} comes before {}", first, asked.name);
  const auto* const feats = city.tables.get<Feat_levelTableItem>().find(std::to_string(city.featLevel()));
  if (!feats || spent + next->Talent_cost > feats->TalentNum) throw Refusal("No talent points are left");
  city.pay(next->Talent_cost_req);
  learnt.get_object()[asked.name] = asked.level;
}

void useLaw(City& city, const C2S_USEREXINFO_LAW_USE& asked) {
  constexpr int32_t kLaw = 2;
  JsonObject& more = city.kept[field::kWho].as_object();
  const Feat_talentTableItem* const law = city.tables.get<Feat_talentTableItem>().find(asked.law_name);
  const JsonObject* const learnt = more["featTalent"].if_object();
  const Json* const level = law && learnt ? learnt->if_contains(law->Action.view()) : nullptr;
  if (!level || law->Type != kLaw || jsonText(*level) != std::to_string(law->Level))
    throw Refusal("The law {} isn't known here", asked.law_name);
  const int32_t used = number(more, "lawDailyTimes");
  if (rules::lawsLeft(city.tables, city.featLevel(), used) == 0) throw Refusal("No more laws today");
  more["lawDailyTimes"] = used + 1;
  giveBuff(city, law->Buff_ID, law->Time == -1 ? 0 : toMs(city.now) + int64_t{law->Time} * 1000);
}

const Handlers kFeats = {rise, chooseReward, answerQuestion, learn, useLaw};

}  // namespace

// In place of one that acts on the same.
void giveBuff(City& city, std::string_view buffId, int64_t endTime) {
  const BuffTableItem* const row = city.tables.get<BuffTableItem>().find(buffId);
  if (!row) return;
  const std::string_view codename = row->Action;
  JsonArray& running = listIn(city.kept, field::kBuffs);
  eraseIf(running, [&](const Json& buff) { return jsonText(buff.at("codename")) == codename; });
  running.push_back({{"instanceId", static_cast<int64_t>(running.size()) + 1}, {"startTime", toMs(city.now)},
      {"endTime", endTime}, {"scope", "City"}, {"codename", codename}, {"buffId", buffId}});
}

}  // namespace Ostra
