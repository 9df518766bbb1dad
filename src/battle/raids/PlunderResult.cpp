#include "raids/PlunderResult.h"

#include "reflection/Type.h"

namespace Ostra {

namespace {

const JsonArray& listOf(const Json& answer, std::string_view name) {
  static const JsonArray kNone;
  const Json* const list = member(answer, name);
  return list && list->is_array() ? list->get_array() : kNone;
}

int32_t numberOf(const Json& entry, std::string_view name) { return jsonInteger<int32_t>(entry.as_object().at(name)); }
std::string textOf(const Json& entry, std::string_view name) { return jsonText(entry.as_object().at(name)); }

// Replaces the amounts that the client has calculated. An amount that the service leaves out stays.
void readLoot(const JsonArray& gains, PlunderResult& result) {
  for (const Json& gain : gains) {
    const std::string catalog = textOf(gain, "catalog");
    if (catalog == "Gold") result.PlunderGoldNum = numberOf(gain, "num");
    if (catalog == "Elixir") result.PlunderFoodNum = numberOf(gain, "num");
  }
}

}  // namespace

bool PlunderResult::isResult(const Json& answer) { return member(answer, "honor") && member(answer, "reqs"); }

void PlunderResult::take(const Json& answer) {
  PlunderHonorNum = numberOf(answer, "honor");
  readLoot(listOf(answer, "reqs"), *this);
  for (const Json& gain : listOf(answer, "reqs"))
    if (textOf(gain, "catalog") == "Spo") PlunderSpoID = textOf(gain, "type");
  for (const Json& spoil : listOf(answer, "openSpoil")) openSpoil.push_back(jsonText(spoil));
  if (PlunderSpoID.empty() && !listOf(answer, "reqs").empty() && !openSpoil.empty()) PlunderSpoID = openSpoil.front();
  takeMore(answer);
  for (const Json& more : listOf(answer, "buffReqs")) {
    const std::string catalog = textOf(more, "catalog");
    if (catalog == "Gold") PlunderExtraGoldNum = numberOf(more, "num");
    if (catalog == "Elixir") PlunderExtraFoodNum = numberOf(more, "num");
  }
  for (const Json& id : listOf(answer, "battleAchievement"))
    PlunderArchievementList.push_back(jsonInteger<int32_t>(id));
  if (member(answer, "heroMasteryExp")) HeroMasteryExp = numberOf(answer, "heroMasteryExp");
}

void PlunderResult::takeSpoils(const Json& answer) {
  PlunderHonorNum = numberOf(answer, "honor");
  readLoot(listOf(answer, "addReqVOs"), *this);
  HeroMasteryExp = numberOf(answer, "addMasteryExp");
  takeMore(answer);
  for (const Json& gain : listOf(answer, "reqs"))
    if (textOf(gain, "catalog") == "Spo") PlunderSpoID = textOf(gain, "type");
  if (!PlunderSpoID.empty()) return;
  for (const Json& spoil : listOf(answer, "openSpoil")) openSpoil.push_back(jsonText(spoil));
  if (!openSpoil.empty()) PlunderSpoID = openSpoil.front();
}

void PlunderResult::takeMore(const Json& answer) {
  for (const Json& more : listOf(answer, "spoilReqs")) {
    spoilReqstype.push_back(textOf(more, "type"));
    spoilReqnum.push_back(numberOf(more, "num"));
  }
}

const MemberTable<PlunderResult> kPlunderResult =
    Members<&PlunderResult::PlunderGoldNum, &PlunderResult::PlunderFoodNum, &PlunderResult::PlunderHonorNum,
        &PlunderResult::PlunderExtraGoldNum, &PlunderResult::PlunderExtraFoodNum, &PlunderResult::IsHaveBuff,
        &PlunderResult::HeroMasteryExp, &PlunderResult::PlunderSpoID, &PlunderResult::openSpoil,
        &PlunderResult::spoilReqstype, &PlunderResult::spoilReqnum, &PlunderResult::PlunderArchievementList>{};

}  // namespace Ostra
