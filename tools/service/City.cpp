#include "City.h"

#include <random>

#include "Cities.h"
#include "Defaults.h"
#include "Handlers.h"
#include "Unlocks.h"
#include "core/FormatText.h"
#include "requests/Home.h"
#include "requests/Stages.h"
#include "rules/Constants.h"
#include "tables/Buff2TableItem.h"
#include "tables/BuffTableItem.h"
#include "tables/Feat_levelTableItem.h"
#include "tables/Feat_talentTableItem.h"
#include "tables/Function_unlockTableItem.h"
#include "tables/LanguageTableItem.h"
#include "tables/UserShenqiTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/townhall_levelsTableItem.h"

namespace Ostra {

constexpr std::string_view kLogin = "1", kComingHome = "C2S_Return_Home";  // both are answered with the whole city

bool City::knows(std::string_view message) { return message == kLogin || Handlers::find(message); }

JsonArray City::answer() {
  std::optional<Json> data;
  if (request_.message == kLogin || request_.message == kComingHome) {
    data = Handlers::find(kComingHome)->answer(*this, {});
    replies_.clear();  // discards the messages about changes: the answer has the whole city
  } else {
    beginDay(*this);
    requireFunction(functionOf(request_.message));
    data = Handlers::find(request_.message)->answer(*this, request_.parameters);
  }
  if (data) tell(request_.message, std::move(*data));
  return takeReplies();
}

static Json reply(std::string_view message, Json data, std::string_view reason = "1") {
  return {{"messageType", message}, {"error", 1}, {"data", std::move(data)}, {"exInfo", reason}};
}

void City::tell(std::string_view message, Json data) { replies_.push_back(reply(message, std::move(data))); }
void City::decline(std::string_view message, std::string_view reason) {
  replies_.push_back(reply(message, nullptr, reason));
}
void City::tellAfterReturn(std::string_view message, Json data) {
  cities.addMessage(id, reply(message, std::move(data)));
}

void City::announce(std::string_view textId, const std::string& what) {
  cities.announcements.push_back(
      {PlayerId::of(id).server, formatText(text(textId), {jsonText(stored[field::kName]), what})});
}

std::string City::text(std::string_view textId) const {
  const auto* const row = tables.get<LanguageTableItem>().find(textId);
  return std::string(row ? row->CN.view() : textId);
}

// --- Find things.

JsonObject& City::building(std::string_view codename) {
  for (Json& each : things())
    if (nameOf(each) == codename) return each.as_object();
  throw Refusal("The city has no building '{}'", codename);
}

JsonObject& City::hero(int64_t id) {
  JsonObject& found = findIn(heroes(), id, "hero");
  completeHero(tables, found);
  return found;
}

const buildingsTableItem& City::row(std::string_view codename, int32_t level) const {
  if (const buildingsTableItem* const found = findRow(codename, level)) return *found;
  throw Refusal("There is no building '{}' of level {}", codename, level);
}

// If a building has only one level, its row may have no number in its name.
const buildingsTableItem* City::findRow(const GameTables& tables, std::string_view codename, int32_t level) {
  const auto rows = tables.get<buildingsTableItem>();
  const buildingsTableItem* const found = rows.find(std::string(codename) + std::to_string(level));
  return found || level != 1 ? found : rows.find(codename);
}

// --- Checks.

int32_t City::hallLevel() { return std::max(levelOfBuilding("TownHall"), 0); }

int32_t City::levelOfBuilding(std::string_view codename) {
  int32_t highest = -1;
  for (Json& each : things())
    if (nameOf(each) == codename) highest = std::max(highest, levelOf(each));
  return highest;
}

int32_t City::global(std::string_view name) const {
  return rules::constant(tables.get<globalsTableItem>(), name).NumberValue;
}

rules::PlayerProgress City::playerProgress() {
  return {.hall = hallLevel(),
      .level = level(),
      .feats = featLevel(),
      .hasPassed = [this](std::string_view stage) { return hasPassed(*this, stage); },
      .buildingLevel = [this](std::string_view name) { return levelOfBuilding(name); },
      .hasClan = [this] { return stored.find(field::kClan) != nullptr; }};
}

bool City::hasFunction(std::string_view listId) {
  const auto* const function = tables.get<Function_unlockTableItem>().find(listId);
  return !function || meets(*function);
}
void City::requireFunction(std::string_view listId) {
  if (!hasFunction(listId)) throw Refusal("The player hasn't unlocked {} yet", listId);
}

Json City::title() {
  if (const Json& chosen = groupIn(stored, field::kWho)[key::kTitle];
      chosen.is_string() && !chosen.get_string().empty())
    return chosen;
  const auto* const rank = tables.get<Feat_levelTableItem>().find(std::to_string(featLevel()));
  return rank ? Json(rank->Title.view()) : Json("");
}

std::string City::clan() const {
  const Json* const clan = stored.find(field::kClan);
  return clan ? textIn(*clan, key::kClanName) : "";
}

const townhall_levelsTableItem* City::hallRow() {
  return tables.get<townhall_levelsTableItem>().find(std::to_string(hallLevel()));
}

rules::ResourceAmountModifier City::modifierOf(std::string_view action) {
  rules::ResourceAmountModifier raise;
  const auto apply = [&](const auto* buff) {
    if (!buff || buff->Action != action) return;
    if (buff->ModifyType == "1") raise.add += buff->ModifyValue;
    if (buff->ModifyType == "2") raise.rate += buff->ModifyValue;
    if (buff->ModifyType == "3") raise.set = buff->ModifyValue;
  };
  const auto add = [&](std::string_view buffId) { apply(tables.get<BuffTableItem>().find(buffId)); };
  const Json& learnt = groupIn(stored, field::kWho)[key::kTalents];
  const Json* const level = learnt.is_object() ? learnt.get_object().if_contains(action) : nullptr;
  if (level)
    for (const Feat_talentTableItem& talent : tables.get<Feat_talentTableItem>())
      if (talent.Action == action && talent.Type == 1 && std::to_string(talent.Level) == jsonText(*level))
        add(talent.Buff_ID);
  for (const Json& law : listIn(stored, field::kBuffs)) {
    const WallTime end = endOf(law);
    if (end == WallTime() || end > now) add(textIn(law, key::kBuffId));
  }
  for (const Json& altar : things())
    if (const Json* const artefact = altar.get_object().if_contains(key::kArtefact))
      if (const auto* const row = tables.get<UserShenqiTableItem>().find(jsonText(*artefact)))
        for (int32_t i = 0; i < row->BuffNum; ++i) apply(tables.get<Buff2TableItem>().find(row->GetBuffID_ByIndex(i)));
  return raise;
}

void City::payUpgrade(const rules::NextUpgrade& step, int32_t ownLevel, int32_t stars) {
  if (!step || !step->isOpen(level(), ownLevel, stars)) throw Refusal("The requirements of the upgrade aren't met");
  pay(step->price);
}

static int64_t seedOfTheSystem() {
  thread_local std::random_device system;  // opening it is slow
  return int64_t{system() >> 1} << 32 | int64_t{system()};
}

// Uses the seed that the last request with random numbers stored, so that repeating a refused request gives the same
// result. The next seed comes from the system, so that players can't compute it; in tests it follows from this one.
Random City::randomNumbers() {
  std::optional<int64_t>& seed = stored.serverOnly.seed;
  if (!seed) seed = seedOfTheSystem();
  Random chance(static_cast<uint64_t>(*seed));
  const auto next = static_cast<int64_t>(chance.bits() >> 1);
  seed = stored.serverOnly.isForeseen ? next : seedOfTheSystem();
  return chance;
}

bool City::tryUpgrade(const rules::NextUpgrade& step) {
  return randomNumbers().belowOne() < static_cast<double>(step->chance);
}

}  // namespace Ostra
