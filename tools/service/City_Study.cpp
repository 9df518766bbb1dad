#include <algorithm>

#include "City.h"
#include "rules/Prices.h"
#include "tables/SpellTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/townhall_levelsTableItem.h"

// The study of tactics: one at a time, each a level higher.
namespace Ostra {

namespace {

std::string studiedIn(JsonObject& lab) { return jsonText(lab["levelUpCodeName"]); }

void checkStudied(JsonObject& lab, std::string_view tactic) {
  if (tactic.empty() || studiedIn(lab) != tactic) throw Refusal("Nobody studies '{}'", tactic);
}

}  // namespace

const SpellTableItem& City::nextLevelOf(JsonObject& lab, std::string_view tactic) {
  int32_t level = 1;
  for (const Json& known : listIn(lab, "techLabLevels"))
    if (jsonText(known.at("codeName")) == tactic) level = known.at("level").to_number<int32_t>() + 1;
  for (const SpellTableItem& row : tables_.get<SpellTableItem>())
    if (row.ClientCodename == tactic && row.Level == level) return row;
  throw Refusal("There is no level {} of '{}'", level, tactic);
}

void City::study(const C2S_Upgrade_Spell_Start& asked) {
  JsonObject& lab = building("TechLab");
  const SpellTableItem& next = nextLevelOf(lab, asked.codeName);
  if (!studiedIn(lab).empty() || taskOf(lab, "TaskBuilding") || next.TechLab_level > levelOf(lab))
    throw Refusal("{} can't be studied now", asked.codeName);
  pay(needs(next.CostReq));
  lab["levelUpCodeName"] = asked.codeName;
  lab["lasttime"] = toMs(request_.time + std::chrono::seconds(next.CostTime));
}

void City::finishStudy(const C2S_Upgrade_Spell_Complete& asked) {
  constexpr auto kAhead = std::chrono::seconds(2);  // the client's clock runs by the heartbeat's
  JsonObject& lab = building("TechLab");
  checkStudied(lab, asked.codeName);
  if (fromMs(lab["lasttime"]) > request_.time + kAhead) throw Refusal("{} isn't understood yet", asked.codeName);
  addLevel(lab);
}

void City::finishStudyForGems(const C2S_Upgrade_Spell_Complete_Gem&) {
  JsonObject& lab = building("TechLab");
  checkStudied(lab, studiedIn(lab));
  const std::chrono::duration<double> left = fromMs(lab["lasttime"]) - request_.time;
  pay({{"Gem", "Gem", rules::gemsForTime(std::max(0.0, left.count()), tables_.get<globalsTableItem>())}});
  addLevel(lab);
}

void City::giveStudyUp(const C2S_Upgrade_Spell_Give_Up& asked) {
  JsonObject& lab = building("TechLab");
  checkStudied(lab, asked.codeName);
  gain(needs(nextLevelOf(lab, asked.codeName).ReturnReq));
  lab["levelUpCodeName"] = "";
}

// It takes a free place among those that are used in attacks, as it does on the client.
void City::addLevel(JsonObject& lab) {
  const std::string tactic = studiedIn(lab);
  const int32_t level = nextLevelOf(lab, tactic).Level;
  JsonArray& known = listIn(lab, "techLabLevels");
  eraseIf(known, [&](const Json& each) { return jsonText(each.at("codeName")) == tactic; });
  known.push_back({{"codeName", tactic}, {"level", level}});
  lab["levelUpCodeName"] = "";
  JsonArray& used = listIn(city_["attackLineup"].as_object(), "spells");
  const auto* const hall = tables_.get<townhall_levelsTableItem>().find(std::to_string(townHallLevel()));
  if (hall && std::ssize(used) < hall->SpellNum && std::ranges::find(used, Json(tactic)) == used.end())
    used.push_back(Json(tactic));
}

}  // namespace Ostra
