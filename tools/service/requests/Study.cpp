#include <algorithm>

#include "../Handlers.h"
#include "Buildings.h"
#include "net/messages/Heroes.h"
#include "rules/JobConditions.h"
#include "rules/Prices.h"
#include "rules/Tactics.h"
#include "tables/SpellTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/townhall_levelsTableItem.h"

// Upgrades of tactics, one at a time, and the tactics that are used in attacks.
namespace Ostra {

namespace {

std::string studiedIn(JsonObject& lab) { return textIn(lab, key::kStudiedTactic); }

// Returns false if the study has already ended. Throws a Refusal if the lab studies another tactic.
bool isBeingStudied(JsonObject& lab, std::string_view tactic) {
  const std::string studied = studiedIn(lab);
  if (tactic.empty() || (!studied.empty() && studied != tactic))
    throw Refusal("The tactic '{}' isn't being studied", tactic);
  return !studied.empty();
}

const SpellTableItem& nextLevelOf(City& city, JsonObject& lab, std::string_view tactic) {
  int32_t level = 1;
  for (const Json& known : listIn(lab, key::kTactics))
    if (nameOf(known) == tactic) level = levelOf(known) + 1;
  for (const SpellTableItem& row : city.tables.get<SpellTableItem>())
    if (row.ClientCodename == tactic && row.Level == level) return row;
  throw Refusal("There is no level {} of the tactic '{}'", level, tactic);
}

using Tactics = std::vector<std::string>;
Tactics usedBy(City& city) {
  Tactics used;
  for (const Json& tactic : listIn(city.stored[field::kAttackers].as_object(), key::kUsedTactics))
    used.push_back(jsonText(tactic));
  return used;
}
void use(City& city, const Tactics& used) {
  city.stored[field::kAttackers].as_object()[key::kUsedTactics] = JsonArray(used.begin(), used.end());
}
size_t placesIn(City& city) {
  const townhall_levelsTableItem* const hall = city.hallRow();
  return hall ? static_cast<size_t>(hall->SpellNum) : 0;
}

// Finishes the study of a tactic. In the lineup for attacks, the tactic then takes the last slot, as in the client:
// see BattleSkillData::UpdateSkillInfo. If it wasn't in the lineup, it needs a free slot.
void addLevel(City& city, JsonObject& lab) {
  const std::string tactic = studiedIn(lab);
  const int32_t level = nextLevelOf(city, lab, tactic).Level;
  JsonArray& known = listIn(lab, key::kTactics);
  eraseIf(known, [&](const Json& each) { return nameOf(each) == tactic; });
  known.push_back({{key::kCodeName, tactic}, {key::kLevel, level}});
  lab[key::kStudiedTactic] = "";
  Tactics used = usedBy(city);
  if (used.size() < placesIn(city) || std::ranges::count(used, tactic) > 0) rules::useTactic(used, used.size(), tactic);
  use(city, used);
}

void study(City& city, const C2S_Upgrade_Spell_Start& asked) {
  JsonObject& lab = city.building("TechLab");
  const SpellTableItem& next = nextLevelOf(city, lab, asked.codeName);
  if (rules::missingConditions(next, {levelOf(lab), isAtWork(lab), studiedIn(lab).empty() ? 0 : 1}))
    throw Refusal("The tactic {} can't be studied now", asked.codeName);
  city.pay(next.CostReq);
  lab[key::kStudiedTactic] = asked.codeName;
  lab[key::kStudyEnd] = toMs(city.now + std::chrono::seconds(next.CostTime));
}

void finishStudy(City& city, const C2S_Upgrade_Spell_Complete& asked) {
  JsonObject& lab = city.building("TechLab");
  if (!isBeingStudied(lab, asked.codeName)) return;
  if (!city.isOver(timeIn(lab, key::kStudyEnd))) throw Refusal("The study of {} isn't finished yet", asked.codeName);
  addLevel(city, lab);
}

void finishStudyForGems(City& city, const C2S_Upgrade_Spell_Complete_Gem&) {
  JsonObject& lab = city.building("TechLab");
  if (studiedIn(lab).empty()) return;
  const std::chrono::duration<double> left = timeIn(lab, key::kStudyEnd) - city.now;
  city.payGems(rules::gemsForTime(std::max(0.0, left.count()), city.tables.get<globalsTableItem>()));
  addLevel(city, lab);
}

void cancelStudy(City& city, const C2S_Upgrade_Spell_Give_Up& asked) {
  JsonObject& lab = city.building("TechLab");
  if (!isBeingStudied(lab, asked.codeName)) return;
  city.gain(nextLevelOf(city, lab, asked.codeName).ReturnReq);
  lab[key::kStudiedTactic] = "";
}

void useTactic(City& city, const C2S_Hanger_Use_Spell& asked) {
  const auto isIt = [&](const Json& known) { return nameOf(known) == asked.codeName; };
  if (!asked.codeName.empty() && std::ranges::none_of(listIn(city.building("TechLab"), key::kTactics), isIt))
    throw Refusal("The player hasn't studied the tactic '{}'", asked.codeName);
  if (asked.place < 0 || std::cmp_greater_equal(asked.place, placesIn(city)))
    throw Refusal("There is no slot {} for tactics", asked.place);
  Tactics used = usedBy(city);
  rules::useTactic(used, static_cast<size_t>(asked.place), asked.codeName);
  use(city, used);
}

const Handlers kStudy = {study, finishStudy, finishStudyForGems, cancelStudy, useTactic};

}  // namespace
}  // namespace Ostra
