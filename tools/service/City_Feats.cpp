#include "City.h"
#include "tables/Feat_levelTableItem.h"
#include "values/Type.h"

namespace Ostra {

// ---- Ranks

void City::rise(const C2S_USEREXINFO_UPGRADE&) {
  const auto* const next = tables_.get<Feat_levelTableItem>().find(std::to_string(featLevel() + 1));
  if (!next || next->Condition_CityLevel > number(city_, "level") ||
      next->Condition_Honor > number(city_["propertyIntValue"].as_object(), "Honor"))
    throw Refusal("The player can't rise above rank {}", featLevel());
  refillPoints();
  city_["userExInfoVO"].as_object()["featLevel"] = featLevel() + 1;
  data_ = gain(needs(next->Reward_Fixed));
}

void City::chooseReward(const C2S_USEREXINFO_REWARD& asked) {
  const auto* const rank = tables_.get<Feat_levelTableItem>().find(asked.index);
  const int32_t choice = asked.select_index.size() == 1 ? asked.select_index[0] - '0' : 0;
  if (!rank || std::stoi(asked.index) > featLevel() || choice < 1 ||
      choice > Feat_levelTableItem::Reward_Select_Count())
    throw Refusal("Rank {} offers no choice {}", asked.index, asked.select_index);
  Json& chosen = city_["userExInfoVO"].as_object()["feat"];
  if (!chosen.is_object()) chosen = JsonObject();
  if (chosen.get_object().contains(asked.index)) throw Refusal("Rank {} was rewarded before", asked.index);
  chosen.get_object()[asked.index] = asked.select_index;
  data_ = gain(needs(rank->GetReward_Select_ByIndex(choice - 1)));
}

// ---- The people's questions, each with two answers

void City::askQuestion() {
  constexpr int32_t kRewards = 6;  // rows of the table req
  JsonObject& more = city_["userExInfoVO"].as_object();
  if (!listIn(more, "answer1Req").empty()) return;
  Random chance(static_cast<uint64_t>(toMs(request_.time)));
  const int32_t first = chance.whole(0, kRewards), second = (first + chance.whole(1, kRewards)) % kRewards;
  for (const auto& [name, drawn] : {std::pair("answer1Req", first), std::pair("answer2Req", second)})
    for (const Need& need : needs(fmt::format("req_feat_event_{}", drawn + 1)))
      listIn(more, name).push_back(entryOf(need, need.num));
}

void City::answerQuestion(const C2S_USEREXINFO_REWARD_GET& asked) {
  JsonObject& more = city_["userExInfoVO"].as_object();
  if ((asked.select_index != "1" && asked.select_index != "2") || listIn(more, "answer1Req").empty())
    throw Refusal("Nobody asked for an answer {}", asked.select_index);
  pay(needs("req_feat_event"));
  const JsonArray bonus = listIn(more, asked.select_index == "1" ? "answer1Req" : "answer2Req");
  std::vector<Need> won;
  for (const Json& entry : bonus)
    won.push_back({jsonText(entry.at("catalog")), jsonText(entry.at("type")), entry.at("num").to_number<int32_t>()});
  gain(won);
  more["answer1Req"] = more["answer2Req"] = JsonArray();
  askQuestion();
  data_ = {{"answer1Req", more["answer1Req"]}, {"answer2Req", more["answer2Req"]}, {"req", bonus}};
}

}  // namespace Ostra
