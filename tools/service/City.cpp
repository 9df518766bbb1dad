#include "City.h"

#include <algorithm>
#include <ctime>

#include "net/messages/MessageTable.h"
#include "rules/Levels.h"
#include "rules/Points.h"
#include "rules/Prices.h"
#include "rules/Purse.h"
#include "tables/att_recover_autoTableItem.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/exp_levelsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/obstaclesTableItem.h"
#include "tables/townhall_levelsTableItem.h"
#include "tables/unitTableItem.h"

namespace Ostra {

namespace {

constexpr const char *kWork = "TaskBuilding", *kProduction = "TaskProduce";
constexpr int32_t kGateX = 2, kGateY = 22;
constexpr int32_t kRefund = 50;  // percent of what work costs that is given up

constexpr std::pair<std::string_view, const char*> kFragments[] = {{"Fra_Her", "heroFragments"},
    {"Fra_Uni", "unitFragments"}, {"Fra_Ite", "itemFragments"}, {"Fra_Equ", "equipmentFragments"},
    {"Fra_Arm", "armorFragments"}};

// What the login tells of some kinds besides.
constexpr std::pair<std::string_view, const char*> kMore[] = {
    {"TrainHero", R"({"att": [], "herosDrink": [], "heros": []})"},
    {"Draft", R"({"att": [], "type": "", "endDraftTime": 0})"}, {"Work", R"({"fire": "0"})"},
    {"TechLab", R"({"techLabLevels": [], "levelUpCodeName": "", "lasttime": 0})"},
    {"ClanBld", R"({"signIn": 0, "dailyDonateTimes": 0})"}, {"Gate", R"({"endTime": 0})"},
    {"GoldMine", R"({"tmpStorageValue": 0})"}, {"OilWell", R"({"tmpStorageValue": 0})"},
    {"Shenqi", R"({"shenqiId": 1, "shenqiExp": 0})"},
    {"", R"({"level": 1, "taskList": [], "buffs": []})"},  // of every kind
};

rules::Producer producerOf(const buildingsTableItem& row) { return {row.ResourcePerHour, row.ResourceMax}; }

}  // namespace

// ---- Requests

struct City::Handler {
  std::string_view message;
  std::function<void(City&, std::span<const std::string>)> handle;
};

const std::vector<City::Handler>& City::handlers() {
  const auto on = []<class Request>(void (City::*handle)(const Request&)) {
    return Handler{messageOf(typeOf<Request>()).type, [handle](City& city, std::span<const std::string> parameters) {
                     (city.*handle)(readRequest<Request>(parameters));
                   }};
  };
  static const std::vector<Handler> all = {
      on(&City::speedUp),
      on(&City::startJobs),
      on(&City::takeProduct),
      on(&City::draft),
      on(&City::takeDrafted),
      on(&City::useItem),
      on(&City::recruit),
      on(&City::recruitTen),
      on(&City::train),
      on(&City::trainElsewhere),
      on(&City::addStar),
      on(&City::breakThrough),
      on(&City::awaken),
      on(&City::master),
      on(&City::foster),
      on(&City::raiseFoster),
      on(&City::drawPotential),
      on(&City::usePotential),
      on(&City::beginAnew),
      on(&City::dismiss),
      on(&City::lock),
      on(&City::lead),
      on(&City::leadAll),
      on(&City::leaveHero),
      on(&City::drill),
      on(&City::refreshSpeciality),
      on(&City::evolve),
      on(&City::putOn),
      on(&City::exchangeFor),
      on(&City::takeOff),
      on(&City::forge),
      on(&City::addStarTo),
      on(&City::refreshSpecialities),
      on(&City::lockSpeciality),
      on(&City::compose),
      on(&City::makeArmour),
      on(&City::breakUpArmour),
      on(&City::wearArmour),
      on(&City::exchangeArmour),
      on(&City::takeOffArmour),
      on(&City::raiseArmour),
      on(&City::addStarToArmour),
      on(&City::learn),
      on(&City::useLaw),
      on(&City::rise),
      on(&City::chooseReward),
      on(&City::answerQuestion),
      on(&City::study),
      on(&City::finishStudy),
      on(&City::finishStudyForGems),
      on(&City::giveStudyUp),
      on(&City::buy),
      on(&City::showGoods),
      on(&City::changeGoods),
      on(&City::buyRarity),
      on(&City::openSpoil),
      on(&City::takeSpoil),
      on(&City::enter),
      on(&City::tellPoints),
      on(&City::buyResources),
      on(&City::create),
      on(&City::upgrade),
      on(&City::complete),
      on(&City::completeForGems),
      on(&City::cancel),
      on(&City::move),
      on(&City::reform),
      on(&City::collect),
      on(&City::repairGate),
      on(&City::clear),
      on(&City::decorate),
      on(&City::moveDecoration),
      on(&City::sell),
      on(&City::saveLayout),
      on(&City::changeLayout),
      on(&City::lineUp),
      on(&City::relieve),
      on(&City::exchange),
      on(&City::standDown),
      on(&City::lineUpAll),
  };
  return all;
}

constexpr std::string_view kLogin = "1";  // says what coming home does

bool City::knows(std::string_view message) {
  return message == kLogin || std::ranges::find(handlers(), message, &Handler::message) != handlers().end();
}

JsonArray City::answer() {
  if (request_.message == kLogin)
    enter({});
  else
    std::ranges::find(handlers(), request_.message, &Handler::message)->handle(*this, request_.parameters);
  tell(request_.message, std::move(data_));
  return std::move(replies_);
}

void City::tell(std::string_view message, Json data) {
  replies_.push_back({{"messageType", message}, {"error", 1}, {"data", std::move(data)}, {"exInfo", "1"}});
}

void City::enter(const C2S_Return_Home&) {
  if (Json& founded = city_["createTime"]; founded.to_number<int64_t>() == 0) {
    founded = toMs(request_.time);
    for (Json& points : city_["recoverAtts"].as_array()) points.as_object()["lastRecoverMs"] = founded;
  }
  for (Json& each : things()) {
    complete(each.as_object());
    if (Json* const heroes = each.as_object().if_contains("heros"))
      for (Json& hero : heroes->as_array()) completeHero(hero.as_object());
  }
  armour();
  finishOverdueWork();
  beginDay();
  refillPoints();
  askQuestion();
  data_ = {{"clientActivityDefs", JsonArray()}, {"city", asTheLoginTellsIt()}};
}

void City::tellPoints(const C2S_Get_Point_Count& asked) {
  for (const Json& points : city_["recoverAtts"].as_array())
    if (jsonText(points.at("codename")) == asked.codename)
      data_ = {{"codename", asked.codename}, {"curPoint", jsonText(points.at("curPoint"))}};
  if (data_.is_null()) throw Refusal("There are no points '{}'", asked.codename);
}

void City::buyResources(const C2S_Gem_Buy_Res& asked) {
  if (asked.amount <= 0 || (asked.resource != "Gold" && asked.resource != "Elixir"))
    throw Refusal("Gems don't buy {} {}", asked.amount, asked.resource);
  pay({{"Gem", "Gem", rules::gemsForResources(asked.amount, tables_.get<globalsTableItem>())}});
  gain({{asked.resource, asked.resource, asked.amount}});
}

void City::create(const C2S_Building_Create& asked) {
  const buildingsTableItem& wanted = row(asked.codename, 1);
  checkAllowed(wanted);
  const auto isSuch = [&](const Json& each) {
    const buildingsTableItem* const built = find(nameOf(each.as_object()), 1);
    return built && built->NumType == wanted.NumType;
  };
  const auto* const hall = tables_.get<townhall_levelsTableItem>().find(std::to_string(townHallLevel()));
  const Value limit = hall && !wanted.NumType.empty() ? hall->GetValue(wanted.NumType) : Value();
  if (!limit.is<int32_t>() || std::ranges::count_if(things(), isSuch) >= limit.as<int32_t>())
    throw Refusal("The town hall allows no more {}", asked.codename);
  pay(needs(wanted.BuildCostReq));
  add(asked.codename, asked.instanceId, asked.x, asked.y);
  JsonObject& made = thing(asked.instanceId);
  if (wanted.BuildingTimeSec > 0)
    startWork(made, 1);
  else
    finishWork(made, request_.time);
}

void City::upgrade(const C2S_Building_Upgrade&) {
  JsonObject& building = own();
  const int32_t level = levelOf(building) + 1;
  const buildingsTableItem* const wanted =
      tables_.get<buildingsTableItem>().find(nameOf(building) + std::to_string(level));
  if (!wanted) throw Refusal("{} has no level {}", nameOf(building), level);
  for (const Json& task : building["taskList"].as_array())
    if (jsonText(task.at("codename")) != kProduction) throw Refusal("{} is at work already", nameOf(building));
  checkAllowed(*wanted);
  pay(needs(wanted->BuildCostReq));
  startWork(building, level);
  if (wanted->BuildingTimeSec <= 0) finishWork(building, request_.time);
}

void City::complete(const C2S_Building_Complete& asked) {
  constexpr auto kAhead = std::chrono::seconds(2);  // the client's clock runs by the heartbeat's
  JsonObject& building = thing(asked.instanceId);
  const WallTime end = endOfWork(building);
  if (end > request_.time + kAhead) throw Refusal("{} isn't done yet", nameOf(building));
  finishWork(building, end);
}

void City::completeForGems(const C2S_Building_Complete_Gem& asked) {
  JsonObject& building = thing(asked.instanceId);
  const auto left = std::chrono::duration_cast<std::chrono::seconds>(endOfWork(building) - request_.time).count();
  const auto globals = tables_.get<globalsTableItem>();
  const bool isFree = left < globals.find("BUILDING_FAST_TIME_LIMIT")->NumberValue && nameOf(building) != "Gate";
  if (left > 0 && !isFree) pay({{"Gem", "Gem", rules::gemsForTime(static_cast<double>(left), globals)}});
  finishWork(building, request_.time);
}

void City::cancel(const C2S_Building_Create_Upgrade_Cancel& asked) {
  JsonObject& building = thing(asked.instanceId);
  endOfWork(building);  // there must be some
  const int32_t level = number(*taskOf(building, kWork), "targetLevel");
  gain(needs(row(nameOf(building), level).BuildCostReq, kRefund));
  if (level == 1) return remove(asked.instanceId);
  resumeProduction(building, fromMs(taskOf(building, kWork)->at("startTime")), request_.time);
  removeTask(building, kWork);
}

void City::move(const C2S_Building_Move& asked) { place(own(), asked.x, asked.y); }

void City::reform(const C2S_Building_Reform& asked) {
  JsonObject& building = own();
  const buildingsTableItem& before = rowOf(building);
  if (asked.choice < 1 || asked.choice > before.ChangeToCount() || before.GetChangeToByIndex(asked.choice - 1).empty())
    throw Refusal("{} becomes nothing else", nameOf(building));
  if (taskOf(building, kWork)) throw Refusal("{} is being built", nameOf(building));
  if (tables_.get<buildingsTableItem>().find(nameOf(building) + std::to_string(before.Level + 1)))
    throw Refusal("{} isn't grown up yet", nameOf(building));
  const std::string wanted(before.GetChangeToByIndex(asked.choice - 1));
  checkAllowed(row(wanted, 1));
  pay(needs(before.GetChangeCostReqByIndex(asked.choice - 1)));
  building["codename"] = wanted;
  building["level"] = 1;
}

void City::collect(const C2S_Collect_Resource& asked) {
  JsonObject& building = thing(asked.instanceId);
  const buildingsTableItem& producer = rowOf(building);
  JsonObject* const production = taskOf(building, kProduction);
  if (!production || taskOf(building, kWork)) throw Refusal("{} has nothing to collect", nameOf(building));
  const WallTime since = fromMs(production->at("startTime"));
  const int32_t held = rules::produced(producerOf(producer), number(building, "tmpStorageValue"), since, request_.time,
      speedUpOf(building, since), raiseOf("ResProduce"));
  gain({{std::string(producer.ProducesResource), std::string(producer.ProducesResource),
      std::clamp(asked.amount, 0, held)}});
  building["tmpStorageValue"] = 0;
  (*production)["startTime"] = toMs(request_.time);
  eraseIf(listIn(building, "buffs"), [&](const Json& buff) { return fromMs(buff.at("endTime")) <= request_.time; });
}

void City::repairGate(const C2S_Recover_Gate& asked) {
  JsonObject& gate = building("Gate");
  const auto left = std::chrono::duration_cast<std::chrono::seconds>(fromMs(gate["endTime"]) - request_.time).count();
  if (left <= 0) throw Refusal("The gate needs no repair of kind {}", asked.type);
  pay({{"Gem", "Gem", rules::gemsForTime(static_cast<double>(left), tables_.get<globalsTableItem>())}});
  gate["endTime"] = toMs(request_.time);
}

void City::clear(const C2S_Obstacle_Complete&) {
  const JsonObject& obstacle = own();
  const auto* const kind = tables_.get<obstaclesTableItem>().find(nameOf(obstacle) + std::to_string(levelOf(obstacle)));
  if (!kind) throw Refusal("{} is no obstacle", nameOf(obstacle));
  if (kind->ClearTownHallLevel > townHallLevel() || kind->ClearFeatLevel > featLevel())
    throw Refusal("{} can't be cleared yet", nameOf(obstacle));
  const std::string first = fmt::format(";{};", kind->ClearCondition.view());
  for (const Json& each : things())
    if (first.find(fmt::format(";{};", nameOf(each.as_object()))) != first.npos)
      throw Refusal("{} stands before {}", nameOf(each.as_object()), nameOf(obstacle));
  pay(needs(kind->ClearCostReq));
  gain(needs(kind->LootReq));
  remove(request_.building);
}

void City::decorate(const C2S_Building_Decos& asked) {
  const auto* const wanted = tables_.get<decoratesTableItem>().find(asked.codename + "1");
  if (!wanted) throw Refusal("There is no decoration {}", asked.codename);
  if (wanted->TownHallLevel > townHallLevel()) throw Refusal("{} needs a greater hall", asked.codename);
  const auto isSuch = [&](const Json& each) { return nameOf(each.as_object()) == asked.codename; };
  if (std::ranges::count_if(things(), isSuch) >= wanted->MaxCount) throw Refusal("No more {}", asked.codename);
  pay(needs(wanted->BuildCostReq));
  add(asked.codename, asked.instanceId, asked.x, asked.y);
}

void City::moveDecoration(const C2S_Building_Decos_Move& asked) { place(own(), asked.x, asked.y); }

void City::sell(const C2S_Building_Decos_Sell&) {
  const auto* const sold = tables_.get<decoratesTableItem>().find(nameOf(own()) + "1");
  if (!sold) throw Refusal("{} is no decoration", nameOf(own()));
  const std::vector<Need> price = needs(sold->ClearRewardReq);
  gain(price);
  data_ = JsonArray();
  for (const Need& each : price) data_.as_array().push_back(entryOf(each, each.num));
  remove(request_.building);
}

namespace {

// "id,x,y-id,x,y"
JsonArray placesIn(std::string_view rest) {
  JsonArray places;
  while (!rest.empty()) {
    // A number may be negative: only a "-" behind a number divides.
    const size_t end = std::min(rest.find('-', 1), rest.size());
    const std::string entry(rest.substr(0, end));
    rest.remove_prefix(std::min(end + 1, rest.size()));
    int64_t id = 0;
    int32_t x = 0, y = 0;
    if (std::sscanf(entry.c_str(), "%ld,%d,%d", &id, &x, &y) != 3) throw Refusal("'{}' is no place", entry);
    if (id >= 0) places.push_back({{"instanceId", id}, {"x", x}, {"y", y}});  // below 0: an altar, which has its hero's
  }
  return places;
}

}  // namespace

void City::saveLayout(const C2S_Save_Building_LineUp& asked) {
  JsonArray places = placesIn(asked.buildings);
  for (const Json& place : places) thing(place.at("instanceId").to_number<int64_t>());  // they must be his
  if (!city_["buildingLineUp"].is_object()) city_["buildingLineUp"] = JsonObject();
  city_["buildingLineUp"].as_object()[asked.slot] = std::move(places);
}

// How the city stands now: the layout in use, which is written down only when another takes its place.
JsonArray City::asItStands() {
  JsonArray places;
  for (Json& each : things()) {
    const JsonObject& thing = each.as_object();
    const std::string listID = nameOf(thing) + std::to_string(levelOf(thing));
    if (nameOf(thing) == "Gate" || tables_.get<obstaclesTableItem>().find(listID)) continue;
    const Json& at = thing.at("pos");
    places.push_back({{"instanceId", thing.at("instanceId")}, {"x", at.at("x")}, {"y", at.at("y")}});
  }
  return places;
}

void City::changeLayout(const C2S_Change_Building_LineUp& asked) {
  constexpr int32_t kMisfit = 500;
  if (!city_["buildingLineUp"].is_object()) city_["buildingLineUp"] = JsonObject();
  const std::string inUse = jsonText(city_["propertyStringValue"].at("NowBuildingLineUpKey"));
  JsonObject& layouts = city_["buildingLineUp"].get_object();
  const bool isInUse = inUse == asked.slot;
  if (isInUse && !layouts.contains(asked.slot)) layouts[asked.slot] = asItStands();
  const JsonArray before = things(), standing = asItStands();
  try {
    if (!layouts.contains(asked.slot)) throw Refusal("There is no layout {}", asked.slot);
    // First all go, then they come: they may change places. What is gone meanwhile is left out.
    std::vector<std::pair<JsonObject*, const Json*>> moved;
    for (const Json& place : layouts.at(asked.slot).as_array())
      for (Json& each : things())
        if (each.at("instanceId") == place.at("instanceId")) moved.emplace_back(&each.as_object(), &place);
    for (const auto& [building, place] : moved) building->erase("pos");
    for (const auto& [building, place] : moved)
      this->place(*building, place->at("x").to_number<int32_t>(), place->at("y").to_number<int32_t>());
  } catch (const Refusal&) {  // something new stands in the way: the player is told
    things() = before;
    data_ = {{"code", kMisfit}};
    return;
  }
  if (!isInUse) layouts[inUse] = standing;
  layouts.erase(asked.slot);
  changeLineup(2, [&](rules::Lineup& defenders) {
    defenders.clear();
    if (asked.heroes == "-1") return;
    for (const Json& place : placesIn(asked.heroes)) {
      const int64_t id = place.at("instanceId").to_number<int64_t>();
      hero(id);
      const JsonObject& at = place.as_object();
      rules::addTo(defenders, {.heroId = id, .pos = {number(at, "x"), number(at, "y")}});
    }
  });
  city_["propertyStringValue"].as_object()["NowBuildingLineUpKey"] = asked.slot;
  data_ = {{"code", ChangedLayout::kDone}};
}

// ---- Things in the city

JsonObject& City::thing(int64_t id) {
  for (Json& each : things())
    if (each.at("instanceId").to_number<int64_t>() == id) return each.as_object();
  throw Refusal("Nothing in the city has the number {}", id);
}

JsonObject& City::building(std::string_view codename) {
  for (Json& each : things())
    if (nameOf(each.as_object()) == codename) return each.as_object();
  throw Refusal("There is no {} in the city", codename);
}

void City::complete(JsonObject& thing) {
  for (const auto& [codename, text] : kMore) {
    if (!codename.empty() && nameOf(thing) != codename) continue;
    const Json more = parseJson(text, codename);
    for (const auto& each : more.as_object())
      if (!thing.contains(each.key())) thing[each.key()] = each.value();
  }
}

void City::remove(int64_t id) {
  eraseIf(things(), [id](const Json& each) { return each.at("instanceId").to_number<int64_t>() == id; });
}

void City::add(std::string_view codename, int64_t id, int32_t x, int32_t y) {
  Json& newest = city_["propertyLongValue"].as_object()["Max_Instance_ID"];
  if (id <= newest.to_number<int64_t>()) throw Refusal("The number {} was given before", id);
  newest = id;
  things().push_back(
      {{"codename", codename}, {"level", 1}, {"instanceId", id}, {"taskList", JsonArray()}, {"buffs", JsonArray()}});
  complete(things().back().as_object());
  place(things().back().as_object(), x, y);
}

City::Size City::sizeOf(const JsonObject& thing) const {
  const std::string listID = nameOf(thing) + std::to_string(levelOf(thing));
  if (const auto* const row = find(nameOf(thing), levelOf(thing))) return {row->Width, row->Height};
  if (const auto* const row = tables_.get<decoratesTableItem>().find(listID)) return {row->Width, row->Height};
  if (const auto* const row = tables_.get<obstaclesTableItem>().find(listID)) return {row->Width, row->Height};
  return {};
}

void City::place(JsonObject& thing, int32_t x, int32_t y) {
  const Size size = sizeOf(thing);
  if (nameOf(thing) == "Gate") {  // it stands in the wall
    if (x != kGateX || y != kGateY) throw Refusal("The gate can't stand at {}, {}", x, y);
  } else if (!tables_.isOpenGround(x, y, size.width, size.height)) {
    throw Refusal("{} can't stand at {}, {}", nameOf(thing), x, y);
  }
  for (const Json& each : things()) {
    const JsonObject& other = each.as_object();
    const JsonObject* const at = other.contains("pos") ? &other.at("pos").as_object() : nullptr;
    if (&other == &thing || !at) continue;
    const Size taken = sizeOf(other);
    const int32_t left = number(*at, "x"), top = number(*at, "y");
    if (x < left + taken.width && left < x + size.width && y < top + taken.height && top < y + size.height)
      throw Refusal("{} stands where {} is to go", nameOf(other), nameOf(thing));
  }
  thing["pos"] = {{"x", x}, {"y", y}};
}

const buildingsTableItem& City::row(std::string_view codename, int32_t level) const {
  if (const buildingsTableItem* const found = find(codename, level)) return *found;
  throw Refusal("There is no building {} of level {}", codename, level);
}

// The row of a building that never grows may have its bare name.
const buildingsTableItem* City::find(std::string_view codename, int32_t level) const {
  const auto rows = tables_.get<buildingsTableItem>();
  const buildingsTableItem* const found = rows.find(std::string(codename) + std::to_string(level));
  return found || level != 1 ? found : rows.find(codename);
}

// ---- Work at buildings

JsonObject* City::taskOf(JsonObject& thing, std::string_view name) {
  for (Json& task : thing["taskList"].as_array())
    if (jsonText(task.at("codename")) == name) return &task.as_object();
  return nullptr;
}

void City::removeTask(JsonObject& thing, std::string_view name) {
  eraseIf(thing["taskList"].as_array(), [name](const Json& task) { return jsonText(task.at("codename")) == name; });
}

int32_t City::townHallLevel() {
  for (Json& each : things())
    if (nameOf(each.as_object()) == "TownHall") return levelOf(each.as_object());
  return 0;
}

void City::checkAllowed(const buildingsTableItem& wanted) {
  if (wanted.TownHallLevel > townHallLevel())
    throw Refusal("{} needs a town hall of level {}", std::string(wanted.ListID), wanted.TownHallLevel);
  if (wanted.CityLevel > number(city_, "level"))
    throw Refusal("{} needs a city of level {}", std::string(wanted.ListID), wanted.CityLevel);
  if (wanted.FeatLevel > featLevel())
    throw Refusal("{} needs feats of level {}", std::string(wanted.ListID), wanted.FeatLevel);
}

void City::startWork(JsonObject& building, int32_t level) {
  building["taskList"].as_array().push_back(
      {{"codename", kWork}, {"taskType", 1}, {"targetLevel", level}, {"startTime", toMs(request_.time)}});
}

WallTime City::endOfWork(JsonObject& building) {
  const JsonObject* const work = taskOf(building, kWork);
  if (!work) throw Refusal("Nobody works at {}", nameOf(building));
  const int32_t seconds = row(nameOf(building), number(*work, "targetLevel")).BuildingTimeSec;
  return fromMs(work->at("startTime")) + std::chrono::seconds(seconds);
}

void City::finishWork(JsonObject& building, WallTime end) {
  const JsonObject* const work = taskOf(building, kWork);
  const WallTime begun = work ? fromMs(work->at("startTime")) : end;
  const bool isNew = !work || number(*work, "targetLevel") == 1;
  if (!isNew) building["level"] = levelOf(building) + 1;
  removeTask(building, kWork);
  const buildingsTableItem& now = rowOf(building);
  if (now.ResourcePerHour > 0) {
    if (isNew) {  // the first harvest is there at once
      building["tmpStorageValue"] = now.ResourceMax;
      building["taskList"].as_array().push_back({{"codename", kProduction}, {"startTime", toMs(end)}});
    } else {
      resumeProduction(building, begun, end);
    }
  }
  if (now.CityExp > 0) gain({{"Exp_City", "Exp_City", now.CityExp}});
}

// Nothing was made while people worked on it.
void City::resumeProduction(JsonObject& building, WallTime begun, WallTime ended) {
  JsonObject* const production = taskOf(building, kProduction);
  if (!production) return;
  Json& since = (*production)["startTime"];
  since = toMs(rules::sinceAfterUpgrade(fromMs(since), begun, ended));
}

void City::finishOverdueWork() {
  for (size_t i = 0; i < things().size(); ++i) {
    JsonObject& building = things()[i].as_object();
    if (!taskOf(building, kWork)) continue;
    if (const WallTime end = endOfWork(building); end <= request_.time) finishWork(building, end);
  }
  replies_.clear();  // the answer tells what came of it
}

// ---- What the player has

std::vector<City::Need> City::needs(std::string_view reqListID, int32_t percent) const {
  std::vector<Need> all = needs(rules::pricesOf(tables_, reqListID));
  for (Need& need : all) need.num = static_cast<int32_t>(int64_t{need.num} * percent / 100);
  return all;
}

std::vector<City::Need> City::needs(const std::vector<rules::Price>& prices) {
  std::vector<Need> needs;
  for (const rules::Price& price : prices) {
    const bool hasOwnName = price.catalog == "Res" || price.catalog == "Exp" || price.type == "Gold";  // in pushes
    needs.push_back({hasOwnName ? price.type : price.catalog, price.type, price.num});
  }
  return needs;
}

void City::pay(const std::vector<Need>& needs) {
  JsonArray paid;
  for (const Need& need : needs)
    if (need.num > 0) paid.push_back(entryOf(need, change(need, -1)));
  if (!paid.empty()) tell("C2S_Cost_Push", {{"mgsId", request_.message}, {"data", std::move(paid)}});
}

JsonArray City::gain(const std::vector<Need>& needs) {
  JsonArray gained;
  for (const Need& need : needs)
    if (need.catalog == "Her" || need.catalog == "Uni" || need.catalog == "Equ" || need.catalog == "Arm" ||
        need.catalog == "Spo")
      for (int32_t i = 0; i < need.num; ++i) gained.push_back(addInstance(need));
    else if (need.num > 0)
      gained.push_back(entryOf(need, change(need, 1)));
  if (!gained.empty()) tell("C2S_Add_Push", {{"mgsId", request_.message}, {"data", gained}});
  return gained;
}

Json City::addInstance(const Need& need) {
  constexpr int64_t kFirst = 1'000'000;  // above all buildings; the first hero has it
  const int64_t id = std::max<int64_t>(kFirst, number(city_, "newest")) + 1;
  city_["newest"] = id;
  std::string type = need.type;
  if (need.catalog == "Her") {
    JsonObject hero = {{"instanceId", id}, {"codeName", type}, {"level", 1}};
    completeHero(hero);
    listIn(building("TrainHero"), "heros").push_back(std::move(hero));
  } else if (need.catalog == "Uni") {
    if (const auto* const row = tables_.get<unitTableItem>().find(type)) type = std::string(row->ClientName);
    listIn(city_, "units")
        .push_back({{"instanceId", id}, {"codeName", type}, {"level", 1}, {"isLock", 0}, {"speciality", JsonArray()}});
  } else if (need.catalog == "Spo") {
    listIn(city_, "spoils").push_back({{"instanceId", id}, {"codeName", type}, {"endTime", 0}});
  } else if (need.catalog == "Arm") {
    listIn(armour(), "pieces").push_back({{"instanceId", id}, {"codeName", type}});
  } else {
    listIn(city_, "equipments")
        .push_back(
            {{"instanceId", id}, {"codeName", type}, {"level", 1}, {"advanceCount", 0}, {"speciality", JsonArray()}});
  }
  Json entry = entryOf({need.catalog, type}, 1);
  entry.as_object()["extend2"] = std::to_string(id);
  return entry;
}

void City::tellLoss(const char* catalog, const std::string& codeName, int64_t id) {
  Json entry = entryOf({catalog, codeName}, 1);
  entry.as_object()["extend2"] = std::to_string(id);
  tell("C2S_Cost_Push", {{"mgsId", request_.message}, {"data", JsonArray{std::move(entry)}}});
}

Json City::entryOf(const Need& need, int32_t num) {
  return {{"catalog", need.catalog}, {"type", need.type}, {"num", num}, {"extend", ""}, {"extend2", ""},
      {"extendinfo", nullptr}};
}

int32_t City::change(const Need& need, int32_t sign) {
  if (need.type == "Exp_City") return addExperience(need.num), need.num;
  if (need.catalog == "Pnt") return changePoints(need, sign), need.num;

  // Where each kind of thing is counted.
  const auto counter = [&]() -> Json& {
    if (need.type == "Gold") return city_["gold"];
    if (need.type == "Elixir") return city_["food"];
    if (need.catalog == "Gem") return city_["gem"];
    const bool isFragment = need.catalog == "Fra";
    if (!isFragment && need.catalog != "Ite" && need.catalog != "Tok")
      throw Error("The service keeps no {}", need.catalog);
    const auto fragments = [&] {
      for (const auto& [start, name] : kFragments)
        if (need.type.starts_with(start)) return name;
      throw Error("Nothing is made of {}", need.type);
    };
    JsonArray& list = isFragment              ? listIn(city_, fragments())
                      : need.catalog == "Ite" ? listIn(city_["item"].as_object(), "goods")
                                              : listIn(city_, "tokens");
    const char* const name = isFragment ? "codeName" : "type";
    for (Json& each : list)
      if (jsonText(each.at(name)) == need.type) return each.as_object()["num"];
    list.push_back({{name, need.type}, {"num", 0}});
    return list.back().as_object()["num"];
  };
  Json& count = counter();
  const int32_t before = count.is_null() ? 0 : count.to_number<int32_t>();
  if (sign < 0 && before < need.num) throw Refusal("{} {} are needed, and there are {}", need.num, need.type, before);
  count = rules::changed(before, int64_t{sign} * need.num, capacity(need));
  return need.num;
}

int32_t City::capacity(const Need& need) {
  if (need.type != "Gold" && need.type != "Elixir") return rules::kBoundless;
  int32_t most = 0;
  for (const Json& each : things()) {
    const JsonObject& store = each.as_object();
    const auto* const row = tables_.get<buildingsTableItem>().find(nameOf(store) + std::to_string(levelOf(store)));
    if (row) most += need.type == "Gold" ? row->MaxMoney : row->MaxFood;
  }
  return most;
}

void City::addExperience(int32_t points) {
  const int32_t exp = rules::changed(number(city_, "exp"), points), before = number(city_, "level");
  const int32_t level = rules::levelAfter(before, exp, tables_.get<exp_levelsTableItem>());
  city_["exp"] = exp;
  if (level == before) return;
  refillPoints();
  city_["level"] = level;
}

void City::changePoints(const Need& need, int32_t sign) {
  refillPoints();
  for (Json& each : listIn(city_, "recoverAtts")) {
    JsonObject& points = each.as_object();
    if (jsonText(points["codename"]) != need.type) continue;
    const int32_t before = number(points, "curPoint"), most = number(points, "maxPoint");
    if (sign < 0 && before < need.num) throw Refusal("{} {} are needed, and there are {}", need.num, need.type, before);
    points["curPoint"] = rules::changed(before, int64_t{sign} * need.num);
    if (before >= most) points["lastRecoverMs"] = toMs(request_.time);  // from now on some are missing
    const auto* const row = tables_.get<att_recover_autoTableItem>().find(need.type);
    if (sign < 0 && row) addExperience(need.num * row->CityExp);  // the client counts it by itself
  }
}

// Also before there is room for more: what comes into that begins to come now.
void City::refillPoints() {
  for (Json& each : listIn(city_, "recoverAtts")) {
    JsonObject& points = each.as_object();
    const auto* const row = tables_.get<att_recover_autoTableItem>().find(jsonText(points["codename"]));
    if (!row) continue;
    const std::string action = jsonText(points["codename"]).substr(4) + "Max";  // "APMax"
    const int32_t most =
        rules::pointCapacity(*row, number(city_, "level"), featLevel()) + static_cast<int32_t>(raiseOf(action).add);
    const rules::Points now = rules::refilled({number(points, "curPoint"), fromMs(points["lastRecoverMs"])}, most,
        row->RecoverPoint, std::chrono::minutes(row->RecoverIntervalMin), request_.time);
    points["curPoint"] = now.num;
    points["maxPoint"] = most;
    points["lastRecoverMs"] = toMs(now.num < most ? now.recovered : request_.time);
  }
}

void City::beginDay() {
  const auto dayOf = [](WallTime time) {  // it begins at midnight here
    const std::time_t seconds = toMs(time) / 1000;
    std::tm local{};
    localtime_r(&seconds, &local);
    return std::pair(local.tm_year, local.tm_yday);
  };
  if (dayOf(fromMs(city_["propertyLongValue"].as_object()["LoginTime"])) != dayOf(request_.time)) {
    for (auto& each : city_["propertyIntValue"].as_object())
      if (each.key().starts_with("UnitDraft")) each.value() = 0;
    city_["userExInfoVO"].as_object()["lawDailyTimes"] = 0;
    setAttribute(building("TrainHero"), "smallDayCount", 0);
    city_["rarities"] = JsonArray();
    timesOf("Train_Req_Times")["dailyTimes"] = 0;
  }
  city_["propertyLongValue"].as_object()["LoginTime"] = toMs(request_.time);
}

Json City::asTheLoginTellsIt() {
  JsonObject told = city_;
  const auto store = [&](const char* what, int32_t buildingsTableItem::*capacity) {
    std::vector<Json*> held;
    std::vector<int32_t> capacities;
    for (Json& each : told["instances"].as_array()) {
      JsonObject& thing = each.as_object();
      const auto* const row = tables_.get<buildingsTableItem>().find(nameOf(thing) + std::to_string(levelOf(thing)));
      if (!row || row->*capacity == 0) continue;
      capacities.push_back(row->*capacity);
      held.push_back(&thing["num"]);
    }
    int32_t left = number(told, what);
    const std::vector<int32_t> shares = rules::spread(left, capacities);
    for (size_t i = 0; i < held.size(); ++i) {
      *held[i] = shares[i];
      left -= shares[i];
    }
    if (!held.empty()) *held.back() = shares.back() + left;  // more than they hold was won whole
    told.erase(what);
  };
  store("gold", &buildingsTableItem::MaxMoney);
  store("food", &buildingsTableItem::MaxFood);
  told["propertyIntValue"].as_object()["ResetTownHallLevel"] = townHallLevel();
  told.erase("newest");
  return told;
}

}  // namespace Ostra
