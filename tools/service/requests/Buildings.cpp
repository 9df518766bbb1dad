#include "Buildings.h"

#include <algorithm>

#include "../Defaults.h"
#include "../Handlers.h"
#include "Tasks.h"
#include "net/messages/City.h"
#include "net/messages/Heroes.h"
#include "rules/Buildings.h"
#include "rules/JobConditions.h"
#include "rules/Prices.h"
#include "tables/UserShenqiTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/item_buffTableItem.h"
#include "tables/obstaclesTableItem.h"

namespace Ostra {

// --- Positions.

void add(City& city, std::string_view codename, int64_t id, int32_t x, int32_t y) {
  Json& newest = groupIn(city.stored, field::kLongValues)[key::kNewestThing];
  // The client numbers new buildings and decorations. Some of its requests may get lost, so a new id may be up to this
  // much above the last one.
  constexpr int64_t kMostLost = 1000;
  const int64_t last = newest.to_number<int64_t>();
  if (id <= last) throw Refusal("The id {} is already used", id);
  if (id > last + kMostLost)
    throw Refusal("The new building's id {} is too far above the last building's id {}", id, last);
  newest = id;
  city.things().push_back({{key::kCodename, codename}, {key::kId, id}});
  JsonObject& added = city.things().back().as_object();
  complete(added);
  place(city, added, x, y);
}

void remove(City& city, int64_t id) {
  eraseIf(city.things(), [id](const Json& each) { return hasId(each, id); });
}

namespace {

struct Size {
  int32_t width = 0, height = 0;
};

struct Area {
  int32_t x, y;
  Size size;
  bool overlaps(const Area& other) const {
    return x < other.x + other.size.width && other.x < x + size.width && y < other.y + other.size.height &&
           other.y < y + size.height;
  }
};

Size sizeOf(const City& city, const JsonObject& thing) {
  const std::string listID = nameOf(thing) + std::to_string(levelOf(thing));
  if (const auto* const row = city.findRow(nameOf(thing), levelOf(thing))) return {row->Width, row->Height};
  if (const auto* const row = city.tables.get<decoratesTableItem>().find(listID)) return {row->Width, row->Height};
  if (const auto* const row = city.tables.get<obstaclesTableItem>().find(listID)) return {row->Width, row->Height};
  return {};
}

// Throws a Refusal if a defender, or a building, decoration or obstacle other than `thing` is in the area.
void requireFreeArea(City& city, const Area& area, const JsonObject* thing = nullptr) {
  const auto needNoneAt = [&](const Json& pos, const Size& size, std::string_view name) {
    if (area.overlaps({number(pos, key::kX), number(pos, key::kY), size}))
      throw Refusal("{} occupies a part of the area at {}, {}", name, area.x, area.y);
  };
  for (const Json& each : city.things()) {
    const JsonObject& other = each.as_object();
    if (&other != thing && other.contains(key::kPosition))
      needNoneAt(other.at(key::kPosition), sizeOf(city, other), nameOf(other));
  }
  for (const Json& hero : listIn(groupIn(city.stored, field::kDefenders), key::kLineupHeroes))
    needNoneAt(hero.at(key::kPosition), {1, 1}, "A defender");
}

}  // namespace

void requireFreeCell(City& city, int32_t x, int32_t y) {
  if (!city.tables.isOpenGround(x, y, 1, 1)) throw Refusal("A defender can't stand at {}, {}", x, y);
  requireFreeArea(city, {x, y, {1, 1}});
}

void place(City& city, JsonObject& thing, int32_t x, int32_t y) {
  constexpr int32_t kGateX = 2, kGateY = 22;
  const Size size = sizeOf(city, thing);
  if (nameOf(thing) == rules::kGate) {  // the gate is part of the wall
    if (x != kGateX || y != kGateY) throw Refusal("The gate can't stand at {}, {}", x, y);
  } else if (!city.tables.isOpenGround(x, y, size.width, size.height)) {
    throw Refusal("{} can't stand at {}, {}", nameOf(thing), x, y);
  }
  requireFreeArea(city, {x, y, size}, &thing);
  thing[key::kPosition] = {{key::kX, x}, {key::kY, y}};
}

bool canBeMoved(const City& city, const JsonObject& thing) {
  const std::string listID = nameOf(thing) + std::to_string(levelOf(thing));
  return rules::canBeMoved(nameOf(thing), city.tables.get<obstaclesTableItem>().find(listID));
}

void moveTo(City& city, JsonObject& thing, int32_t x, int32_t y) {
  if (!canBeMoved(city, thing)) throw Refusal("{} can't be moved", nameOf(thing));
  place(city, thing, x, y);
}

// --- Work.

namespace {

constexpr const char *kWork = "TaskBuilding", *kProduction = "TaskProduce";

void removeTask(JsonObject& thing, std::string_view name) {
  eraseIf(thing[key::kTasks].as_array(), [name](const Json& task) { return nameOf(task) == name; });
}

void startWork(City& city, JsonObject& building, int32_t level) {
  building[key::kTasks].as_array().push_back(
      {{key::kCodename, kWork}, {key::kTaskType, 1}, {key::kTargetLevel, level}, {key::kStartTime, toMs(city.now)}});
}

WallTime endOfWork(City& city, JsonObject& building) {
  const JsonObject* const work = taskOf(building, kWork);
  if (!work) throw Refusal("{} isn't being built or upgraded", nameOf(building));
  const int32_t seconds = city.row(nameOf(building), number(*work, key::kTargetLevel)).BuildingTimeSec;
  return startOf(*work) + std::chrono::seconds(seconds);
}

// Buildings don't produce during an upgrade.
void resumeProduction(JsonObject& building, WallTime begun, WallTime ended) {
  JsonObject* const production = taskOf(building, kProduction);
  if (!production) return;
  Json& since = (*production)[key::kStartTime];
  since = toMs(rules::sinceAfterUpgrade(fromMs(since), begun, ended));
}

void finishWork(City& city, JsonObject& building, WallTime end) {
  const JsonObject* const work = taskOf(building, kWork);
  const WallTime begun = work ? startOf(*work) : end;
  const bool isNew = !work || number(*work, key::kTargetLevel) == 1;
  if (!isNew) {
    building[key::kLevel] = levelOf(building) + 1;
    countBountyAction(city, BountyAction::UpgradeBuilding, 1, end);
  }
  removeTask(building, kWork);
  const buildingsTableItem& reached = city.rowOf(building);
  if (reached.ResourcePerHour > 0) {
    if (isNew) {  // a new building starts with a full harvest
      building[key::kHarvest] = reached.ResourceMax;
      building[key::kTasks].as_array().push_back({{key::kCodename, kProduction}, {key::kStartTime, toMs(end)}});
    } else {
      resumeProduction(building, begun, end);
    }
  }
  if (reached.CityExp > 0) city.gain({{"Exp", "Exp_City", reached.CityExp}});
}

}  // namespace

JsonObject* taskOf(JsonObject& thing, std::string_view name) {
  for (Json& task : thing[key::kTasks].as_array())
    if (nameOf(task) == name) return &task.as_object();
  return nullptr;
}

void finishOverdueWork(City& city) {
  for (size_t i = 0; i < city.things().size(); ++i) {
    JsonObject& building = city.things()[i].as_object();
    if (!isAtWork(building)) continue;
    if (const WallTime end = endOfWork(city, building); city.isOver(end)) finishWork(city, building, end);
  }
}

static rules::ProductionSpeedUp speedUpOf(const City& city, const JsonObject& building, WallTime since) {
  if (const Json* const running = building.if_contains(key::kBuffs))
    for (const Json& buff : running->as_array()) {
      const auto* const row = city.tables.get<item_buffTableItem>().find(textIn(buff, key::kId));
      const WallTime end = endOf(buff);
      if (row && end > since && row->ListType.view().ends_with("_speedup")) return {startOf(buff), end, row->BuffRate};
    }
  return {};
}

int32_t harvestOf(City& city, JsonObject& building) {
  const buildingsTableItem& producer = city.rowOf(building);
  const JsonObject* const production = taskOf(building, kProduction);
  const WallTime since = production ? startOf(*production) : city.now;
  return rules::produced({producer.ResourcePerHour, producer.ResourceMax}, number(building, key::kHarvest), since,
      city.now, speedUpOf(city, building, since), city.modifierOf("ResProduce"));
}

// --- Requests.

namespace {

void create(City& city, const C2S_Building_Create& asked) {
  const buildingsTableItem& wanted = city.row(asked.codename, 1);
  if (!rules::canBeBuilt(wanted)) throw Refusal("{} isn't in the shop", asked.codename);
  city.require(wanted);
  const auto isSuch = [&](const Json& each) {
    const buildingsTableItem* const built = city.findRow(nameOf(each), 1);
    return built && built->NumType == wanted.NumType;
  };
  if (std::ranges::count_if(city.things(), isSuch) >= rules::mostBuildings(city.hallRow(), wanted.NumType))
    throw Refusal("The town hall allows no more {}", asked.codename);
  city.pay(wanted.BuildCostReq);
  add(city, asked.codename, asked.instanceId, asked.x, asked.y);
  JsonObject& made = city.thing(asked.instanceId);
  if (wanted.BuildingTimeSec > 0)
    startWork(city, made, 1);
  else
    finishWork(city, made, city.now);
}

void upgrade(City& city, const C2S_Building_Upgrade&) {
  JsonObject& building = city.requestedBuilding();
  const int32_t level = levelOf(building) + 1;
  const buildingsTableItem& wanted = city.row(nameOf(building), level);
  const auto jobs = std::ranges::count_if(building[key::kTasks].as_array(),
      [](const Json& task) { return task.at(key::kCodename) != kWork && task.at(key::kCodename) != kProduction; });
  if (!rules::canUpgrade({level, isAtWork(building), static_cast<int32_t>(jobs)}))
    throw Refusal("{} is already being upgraded, or has jobs", nameOf(building));
  city.require(wanted);
  city.pay(wanted.BuildCostReq);
  startWork(city, building, level);
  if (wanted.BuildingTimeSec <= 0) finishWork(city, building, city.now);
}

void finish(City& city, const C2S_Building_Complete& asked) {
  JsonObject& building = city.thing(asked.instanceId);
  if (!isAtWork(building)) return;  // already finished, when the player returned home: see finishOverdueWork
  const WallTime end = endOfWork(city, building);
  if (!city.isOver(end)) throw Refusal("The work on {} isn't finished yet", nameOf(building));
  finishWork(city, building, end);
}

void finishForGems(City& city, const C2S_Building_Complete_Gem& asked) {
  JsonObject& building = city.thing(asked.instanceId);
  if (!isAtWork(building)) return;  // the work has just ended
  const auto left = std::chrono::duration_cast<std::chrono::seconds>(endOfWork(city, building) - city.now).count();
  city.payGems(rules::gemsToFinish(nameOf(building), static_cast<double>(left), city.tables.get<globalsTableItem>()));
  finishWork(city, building, city.now);
}

void cancelWork(City& city, const C2S_Building_Create_Upgrade_Cancel& asked) {
  JsonObject& building = city.thing(asked.instanceId);
  if (!isAtWork(building)) return;  // the work has just ended
  const JsonObject& work = *taskOf(building, kWork);
  const int32_t level = number(work, key::kTargetLevel);
  city.gain(city.prices(city.row(nameOf(building), level).BuildCostReq, rules::kRefund));
  if (level == 1) return remove(city, asked.instanceId);
  resumeProduction(building, startOf(work), city.now);
  removeTask(building, kWork);
}

void move(City& city, const C2S_Building_Move& asked) { moveTo(city, city.requestedBuilding(), asked.x, asked.y); }

void convertBuilding(City& city, const C2S_Building_Reform& asked) {
  JsonObject& building = city.requestedBuilding();
  const buildingsTableItem& before = city.rowOf(building);
  if (asked.choice < 1 || asked.choice > before.ChangeToCount() || before.GetChangeToByIndex(asked.choice - 1).empty())
    throw Refusal("{} can't be converted into the chosen building", nameOf(building));
  if (isAtWork(building)) throw Refusal("{} is being built", nameOf(building));
  if (city.findRow(nameOf(building), before.Level + 1))
    throw Refusal("{} hasn't reached its highest level yet", nameOf(building));
  const std::string wanted(before.GetChangeToByIndex(asked.choice - 1));
  city.require(city.row(wanted, before.Level));
  city.pay(before.GetChangeCostReqByIndex(asked.choice - 1));
  building[key::kCodename] = wanted;
}

std::optional<Json> collect(City& city, const C2S_Collect_Resource& asked) {
  JsonObject& building = city.thing(asked.instanceId);
  const buildingsTableItem& producer = city.rowOf(building);
  JsonObject* const production = taskOf(building, kProduction);
  if (!production || isAtWork(building)) throw Refusal("{} has nothing to collect", nameOf(building));
  const int32_t taken = std::clamp(asked.amount, 0, harvestOf(city, building));
  if (taken == 0) {
    constexpr const char* kNothingThere = "-10001";
    city.decline("C2S_Collect_Resource", kNothingThere);
    return {};
  }
  const std::string resource(producer.ProducesResource);
  city.gain({{resource.substr(0, resource.find('_')), resource, taken}});  // "Tok_1" belongs to the catalogue "Tok"
  if (const auto action = rules::actionOfCollecting(resource)) countBountyAction(city, *action, taken);
  building[key::kHarvest] = 0;
  (*production)[key::kStartTime] = toMs(city.now);
  eraseIf(listIn(building, key::kBuffs), [&](const Json& buff) { return city.isOver(endOf(buff)); });
  return Json();
}

void repairGate(City& city, const C2S_Recover_Gate&) {
  JsonObject& gate = city.building("Gate");
  const auto left = std::chrono::ceil<std::chrono::seconds>(endOf(gate) - city.now).count();
  if (left <= 0) return;  // the repair has just ended
  city.payGems(rules::gemsForTime(static_cast<double>(left), city.tables.get<globalsTableItem>()));
  gate[key::kEndTime] = toMs(city.now);
}

Json upgradeArtefact(City& city, const C2S_Shenqi_Upgrade&) {
  JsonObject& altar = city.requestedBuilding();
  const Json* const held = altar.if_contains(key::kArtefact);
  const auto* const artefact = held ? city.tables.get<UserShenqiTableItem>().find(jsonText(*held)) : nullptr;
  if (!artefact || artefact->UpGradeTo == 0) throw Refusal("{} has no artefact that can be upgraded", nameOf(altar));
  city.pay({{"Tok", std::string(artefact->CostCodename), artefact->CostNum}});
  const bool worked = city.randomNumbers().belowOne() < static_cast<double>(artefact->UpGradeRate);
  if (worked) altar[key::kArtefact] = artefact->UpGradeTo;
  return {{"state", worked ? UpgradeResult::kWorked : UpgradeResult::kFailed}};
}

const Handlers kBuildings = {
    create,
    upgrade,
    finish,
    finishForGems,
    cancelWork,
    move,
    convertBuilding,
    collect,
    repairGate,
    upgradeArtefact,
};

}  // namespace
}  // namespace Ostra
