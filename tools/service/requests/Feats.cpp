#include "Feats.h"

#include <algorithm>

#include "../Handlers.h"
#include "../Match.h"
#include "net/messages/Heroes.h"
#include "rules/Daily.h"
#include "rules/Feats.h"
#include "rules/Purse.h"
#include "tables/BuffTableItem.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/Feat_talentTableItem.h"

// Official ranks, talents and laws, and the people's questions, which have two answers.
namespace Ostra {

void askQuestion(City& city) {
  constexpr int32_t kRewards = 6;  // number of possible rewards: req_feat_event_1 to _6 in the table req
  JsonObject& more = city.stored[field::kWho].as_object();
  if (!listIn(more, key::kFirstAnswer).empty()) return;
  Random chance = city.randomNumbers();
  const int32_t first = chance.whole(0, kRewards), second = (first + chance.whole(1, kRewards)) % kRewards;
  for (const auto& [name, drawn] : {std::pair(key::kFirstAnswer, first), std::pair(key::kSecondAnswer, second)})
    more[name] = City::listed(city.prices(fmt::format("req_feat_event_{}", drawn + 1)));
}

namespace {

// --- Official ranks.

rules::OfficialRankProgress progressOf(City& city) {
  rules::OfficialRankProgress progress{
      .level = city.level(), .honour = rules::changed(city.honour(), city.recentLoss().honour)};
  for (const Json& hero : fightersOf(city, field::kAttackers)) progress.might += number(hero, key::kCombatPower);
  return progress;
}

JsonArray upgradeRank(City& city, const C2S_USEREXINFO_UPGRADE&) {
  const auto* const next = city.tables.get<Feat_levelTableItem>().find(std::to_string(city.featLevel() + 1));
  if (!next || !progressOf(city).reaches(rules::neededFor(*next)))
    throw Refusal("The requirements for the official rank after {} aren't met", city.featLevel());
  city.refillPoints();
  city.stored[field::kWho].as_object()[key::kRank] = city.featLevel() + 1;
  return city.gain(next->Reward_Fixed);
}

JsonArray chooseReward(City& city, const C2S_USEREXINFO_REWARD& asked) {
  const auto* const rank = city.tables.get<Feat_levelTableItem>().find(asked.index);
  const int32_t choice = asked.select_index.size() == 1 ? asked.select_index[0] - '0' : 0;
  if (!rank || std::stoi(asked.index) > city.featLevel() || choice < 1 ||
      choice > Feat_levelTableItem::Reward_Select_Count())
    throw Refusal("Official rank {} has no reward {}", asked.index, asked.select_index);
  Json& chosen = city.stored[field::kWho].as_object()[key::kRankRewards];
  if (!chosen.is_object()) chosen = JsonObject();
  if (chosen.get_object().contains(asked.index))
    throw Refusal("The reward of official rank {} is already taken", asked.index);
  chosen.get_object()[asked.index] = asked.select_index;
  return city.gain(rank->GetReward_Select_ByIndex(choice - 1));
}

// --- Questions.

Json answerQuestion(City& city, const C2S_USEREXINFO_REWARD_GET& asked) {
  JsonObject& more = city.stored[field::kWho].as_object();
  if ((asked.select_index != "1" && asked.select_index != "2") || listIn(more, key::kFirstAnswer).empty())
    throw Refusal("The player has no open question with the answer '{}'", asked.select_index);
  city.pay("req_feat_event");
  const JsonArray& bonus = listIn(more, asked.select_index == "1" ? key::kFirstAnswer : key::kSecondAnswer);
  City::Prices won;
  for (const Json& entry : bonus)
    won.push_back({jsonText(entry.at("catalog")), textIn(entry, key::kType), number(entry, key::kNum)});
  const JsonArray gained = city.gain(won);
  more[key::kFirstAnswer] = more[key::kSecondAnswer] = JsonArray();
  askQuestion(city);
  return {{"answer1Req", more[key::kFirstAnswer]}, {"answer2Req", more[key::kSecondAnswer]}, {"req", gained}};
}

// --- Talents and laws.

void learnTalent(City& city, const C2S_USEREXINFO_TALENT_LIGNTEN& asked) {
  Json& learnt = city.stored[field::kWho].as_object()[key::kTalents];
  if (!learnt.is_object()) learnt = JsonObject();
  const auto levelOfTalent = [&](std::string_view name) {
    const Json* const level = learnt.get_object().if_contains(name);
    return level ? std::stoi(jsonText(*level)) : 0;
  };
  const auto talents = city.tables.get<Feat_talentTableItem>();
  const int32_t level = levelOfTalent(asked.name) + 1;
  const auto next = std::ranges::find_if(
      talents, [&](const Feat_talentTableItem& each) { return each.Action == asked.name && each.Level == level; });
  if (next == talents.end() || std::to_string(level) != asked.level)
    throw Refusal("The talent {} can't be upgraded to level {}", asked.name, asked.level);
  const int32_t left =
      rules::talentPointsLeft(city.tables, city.featLevel(), rules::spentTalentPoints(city.tables, levelOfTalent));
  if (rules::missingConditions(*next, city.featLevel(), left, levelOfTalent))
    throw Refusal("The requirements for level {} of the talent {} aren't met", level, asked.name);
  city.pay(next->Talent_cost_req);
  learnt.get_object()[asked.name] = asked.level;
}

void useLaw(City& city, const C2S_USEREXINFO_LAW_USE& asked) {
  constexpr int32_t kLaw = 2;
  JsonObject& more = city.stored[field::kWho].as_object();
  const Feat_talentTableItem* const law = city.tables.get<Feat_talentTableItem>().find(asked.law_name);
  const JsonObject* const learnt = more[key::kTalents].if_object();
  const Json* const level = law && learnt ? learnt->if_contains(law->Action.view()) : nullptr;
  if (!level || law->Type != kLaw || jsonText(*level) != std::to_string(law->Level))
    throw Refusal("The player hasn't learnt the law {}", asked.law_name);
  const int32_t used = number(more, key::kLawsToday);
  if (rules::lawsLeft(city.tables, city.featLevel(), used) == 0) throw Refusal("The daily limit for laws is reached");
  more[key::kLawsToday] = used + 1;
  giveBuff(city, law->Buff_ID, law->Time == -1 ? 0 : toMs(city.now) + int64_t{law->Time} * 1000);
}

const Handlers kFeats = {upgradeRank, chooseReward, answerQuestion, learnTalent, useLaw};

}  // namespace

// Adds a buff to the city. It replaces a running buff that has the same action.
void giveBuff(City& city, std::string_view buffId, int64_t endTime) {
  const BuffTableItem* const row = city.tables.get<BuffTableItem>().find(buffId);
  if (!row) return;
  const std::string_view codename = row->Action;
  JsonArray& running = listIn(city.stored, field::kBuffs);
  eraseIf(running, [&](const Json& buff) { return nameOf(buff) == codename; });
  running.push_back({{key::kId, static_cast<int64_t>(running.size()) + 1}, {key::kStartTime, toMs(city.now)},
      {key::kEndTime, endTime}, {key::kScope, "City"}, {key::kCodename, codename}, {key::kBuffId, buffId}});
}

}  // namespace Ostra
