#include "City.h"

#include <algorithm>

#include "net/messages/MessageTable.h"
#include "rules/Prices.h"
#include "rules/Production.h"
#include "tables/buildingsTableItem.h"
#include "tables/decoratesTableItem.h"
#include "tables/exp_levelsTableItem.h"
#include "tables/globalsTableItem.h"
#include "tables/item_buffTableItem.h"
#include "tables/obstaclesTableItem.h"
#include "tables/reqTableItem.h"
#include "tables/townhall_levelsTableItem.h"

namespace Ostra {

namespace {

constexpr const char *kWork = "TaskBuilding", *kProduction = "TaskProduce";
constexpr int32_t kRefund = 50;  // percent of what work costs that is given up

int64_t toMs(WallTime time) {
  return std::chrono::duration_cast<std::chrono::milliseconds>(time.time_since_epoch()).count();
}
WallTime fromMs(const Json& time) { return WallTime(std::chrono::milliseconds(time.to_number<int64_t>())); }

int32_t number(const JsonObject& object, std::string_view name) {
  const Json* const value = object.if_contains(name);
  return value ? value->to_number<int32_t>() : 0;
}

void eraseIf(JsonArray& from, const auto& test) {
  from.erase(std::remove_if(from.begin(), from.end(), test), from.end());
}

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
      on(&City::improve),
      on(&City::repairGate),
      on(&City::clear),
      on(&City::decorate),
      on(&City::moveDecoration),
      on(&City::sell),
      on(&City::saveLayout),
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
  finishOverdueWork();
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
    const auto* const built = tables_.get<buildingsTableItem>().find(nameOf(each.as_object()) + "1");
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
  if (taskOf(building, kWork)) throw Refusal("{} is being built already", nameOf(building));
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
  removeTask(building, kWork);
  if (level == 1) remove(asked.instanceId);
}

void City::move(const C2S_Building_Move& asked) { place(own(), asked.x, asked.y); }

void City::reform(const C2S_Building_Reform& asked) {
  JsonObject& building = own();
  const buildingsTableItem& before = rowOf(building);
  if (asked.choice < 1 || asked.choice > before.ChangeToCount() || before.GetChangeToByIndex(asked.choice - 1).empty())
    throw Refusal("{} becomes nothing else", nameOf(building));
  if (taskOf(building, kWork)) throw Refusal("{} is being built", nameOf(building));
  pay(needs(before.GetChangeCostReqByIndex(asked.choice - 1)));
  building["codename"] = std::string(before.GetChangeToByIndex(asked.choice - 1));
  building["level"] = 1;
}

void City::collect(const C2S_Collect_Resource& asked) {
  JsonObject& building = thing(asked.instanceId);
  const buildingsTableItem& producer = rowOf(building);
  JsonObject* const production = taskOf(building, kProduction);
  if (!production || taskOf(building, kWork)) throw Refusal("{} has nothing to collect", nameOf(building));
  rules::SpeedUp speedUp;  // producers have no other buffs
  for (const Json& each : building["buffs"].as_array())
    if (const auto* const row = tables_.get<item_buffTableItem>().find(jsonText(each.at("instanceId"))))
      speedUp = {fromMs(each.at("startTime")), fromMs(each.at("endTime")), row->BuffRate};
  const int32_t held = rules::produced(producerOf(producer), number(building, "tmpStorageValue"),
      fromMs(production->at("startTime")), request_.time, speedUp);
  gain({{std::string(producer.ProducesResource), std::string(producer.ProducesResource),
      std::clamp(asked.amount, 0, held)}});
  building["tmpStorageValue"] = 0;
  endBuffs(building);
  (*production)["startTime"] = toMs(request_.time);
}

// A building has one buff of a type.
void City::improve(const C2S_Building_Add_Buff& asked) {
  JsonObject& building = own();
  const auto buffs = tables_.get<item_buffTableItem>();
  const item_buffTableItem* const wanted = buffs.find(asked.listID);
  if (!wanted || wanted->Group != rowOf(building).Group)
    throw Refusal("{} takes no {}", nameOf(building), asked.listID);
  endBuffs(building);
  for (const Json& each : building["buffs"].as_array()) {
    const item_buffTableItem* const held = buffs.find(jsonText(each.at("instanceId")));
    if (held && held->ListType == wanted->ListType) throw Refusal("{} has such a buff already", nameOf(building));
  }
  pay(needs(wanted->CostReq));
  building["buffs"].as_array().push_back({{"instanceId", asked.listID}, {"startTime", toMs(request_.time)},
      {"endTime", toMs(request_.time + std::chrono::seconds(wanted->Time))}, {"scope", ""}});
}

void City::endBuffs(JsonObject& building) {
  eraseIf(building["buffs"].as_array(),
      [this](const Json& each) { return fromMs(each.at("endTime")) <= request_.time; });
}

void City::repairGate(const C2S_Recover_Gate& asked) {
  if (asked.payNum < 0) throw Refusal("A repair costs no {} gems", asked.payNum);
  pay({{"Gem", "Gem", asked.payNum}});
  for (Json& each : things())
    if (nameOf(each.as_object()) == "Gate") each.as_object()["endTime"] = toMs(request_.time);
}

void City::clear(const C2S_Obstacle_Complete&) {
  const JsonObject& obstacle = own();
  const auto* const kind = tables_.get<obstaclesTableItem>().find(nameOf(obstacle) + std::to_string(levelOf(obstacle)));
  if (!kind) throw Refusal("{} is no obstacle", nameOf(obstacle));
  pay(needs(kind->ClearCostReq));
  gain(needs(kind->LootReq));
  remove(request_.building);
}

void City::decorate(const C2S_Building_Decos& asked) {
  const auto* const wanted = tables_.get<decoratesTableItem>().find(asked.codename + "1");
  if (!wanted) throw Refusal("There is no decoration {}", asked.codename);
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

void City::saveLayout(const C2S_Save_Building_LineUp& asked) {
  JsonArray places;
  for (std::string_view rest = asked.buildings; !rest.empty();) {
    // A number may be negative: only a "-" behind a number divides.
    const size_t end = std::min(rest.find('-', 1), rest.size());
    const std::string entry(rest.substr(0, end));
    rest.remove_prefix(std::min(end + 1, rest.size()));
    int64_t id = 0;
    int32_t x = 0, y = 0;
    if (std::sscanf(entry.c_str(), "%ld,%d,%d", &id, &x, &y) != 3) throw Refusal("'{}' is no place", entry);
    if (id >= 0) places.push_back({{"instanceId", id}, {"x", x}, {"y", y}});  // below 0: an altar, which has its hero's
  }
  if (!city_["buildingLineUp"].is_object()) city_["buildingLineUp"] = JsonObject();
  city_["buildingLineUp"].as_object()[asked.slot] = std::move(places);
}

// ---- Things in the city

JsonObject& City::thing(int64_t id) {
  for (Json& each : things())
    if (each.at("instanceId").to_number<int64_t>() == id) return each.as_object();
  throw Refusal("Nothing in the city has the number {}", id);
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
  place(things().back().as_object(), x, y);
}

City::Size City::sizeOf(const JsonObject& thing) const {
  const std::string listID = nameOf(thing) + std::to_string(levelOf(thing));
  if (const auto* const row = tables_.get<buildingsTableItem>().find(listID)) return {row->Width, row->Height};
  if (const auto* const row = tables_.get<decoratesTableItem>().find(listID)) return {row->Width, row->Height};
  if (const auto* const row = tables_.get<obstaclesTableItem>().find(listID)) return {row->Width, row->Height};
  return {};
}

void City::place(JsonObject& thing, int32_t x, int32_t y) {
  const Size size = sizeOf(thing);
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
  if (const auto* const found = tables_.get<buildingsTableItem>().find(std::string(codename) + std::to_string(level)))
    return *found;
  throw Refusal("There is no building {} of level {}", codename, level);
}

// ---- Work at buildings

JsonObject* City::taskOf(JsonObject& thing, std::string_view name) {
  for (Json& task : thing["taskList"].as_array())
    if (jsonText(task.at("codename")) == name) return &task.as_object();
  return nullptr;
}

void City::removeTask(JsonObject& thing, std::string_view name) {
  eraseIf(
      thing["taskList"].as_array(), [name](const Json& task) { return jsonText(task.at("codename")) == name; });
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
    } else if (JsonObject* const production = taskOf(building, kProduction)) {
      Json& since = (*production)["startTime"];
      since = toMs(rules::sinceAfterUpgrade(fromMs(since), begun, end));
    }
  }
  if (now.CityExp > 0) gain({{"Exp_City", "Exp_City", now.CityExp}});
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
  if (reqListID.empty()) return {};
  const reqTableItem* const row = tables_.get<reqTableItem>().find(reqListID);
  if (!row) throw Error("The table req has no {}", reqListID);
  std::vector<Need> needs;
  for (int32_t i = 0; i < row->ResTypeNum; ++i) {
    Need need{std::string(row->GetResCatalogByIndex(i)), std::string(row->GetResTypeByIndex(i)),
        static_cast<int32_t>(int64_t{row->GetResNumByIndex(i)} * percent / 100)};
    if (need.catalog == "Res" || need.catalog == "Exp") need.catalog = need.type;  // pushes call them by their names
    needs.push_back(std::move(need));
  }
  return needs;
}

void City::pay(const std::vector<Need>& needs) {
  JsonArray paid;
  for (const Need& need : needs)
    if (need.num > 0) paid.push_back(entryOf(need, change(need, -1)));
  if (!paid.empty()) tell("C2S_Cost_Push", {{"mgsId", request_.message}, {"data", std::move(paid)}});
}

void City::gain(const std::vector<Need>& needs) {
  JsonArray gained;
  for (const Need& need : needs)
    if (need.num > 0) gained.push_back(entryOf(need, change(need, 1)));
  if (!gained.empty()) tell("C2S_Add_Push", {{"mgsId", request_.message}, {"data", std::move(gained)}});
}

Json City::entryOf(const Need& need, int32_t num) {
  return {{"catalog", need.catalog}, {"type", need.type}, {"num", num}, {"extend", ""}, {"extend2", ""},
      {"extendinfo", nullptr}};
}

int32_t City::change(const Need& need, int32_t sign) {
  if (need.type == "Exp_City") return addExperience(need.num), need.num;

  // Where each kind of thing is counted.
  const auto counter = [&]() -> Json& {
    if (need.type == "Gold") return city_["gold"];
    if (need.type == "Elixir") return city_["food"];
    if (need.catalog == "Gem") return city_["gem"];
    Json& list = need.catalog == "Ite" ? city_["item"].as_object()["goods"] : city_["tokens"];
    if (need.catalog != "Ite" && need.catalog != "Tok") throw Error("The service keeps no {}", need.catalog);
    if (!list.is_array()) list = JsonArray();
    for (Json& each : list.as_array())
      if (jsonText(each.at("type")) == need.type) return each.as_object()["num"];
    list.as_array().push_back({{"type", need.type}, {"num", 0}});
    return list.as_array().back().as_object()["num"];
  };
  Json& count = counter();
  const int64_t before = count.is_null() ? 0 : count.to_number<int64_t>();
  int64_t after = before + int64_t{sign} * need.num;
  if (after < 0) throw Refusal("{} {} are needed, and there are {}", need.num, need.type, before);
  // Below its maximum a gain counts whole, at it none.
  if (const int32_t most = capacity(need); sign > 0 && most > 0 && before >= most) after = before;
  count = after;
  return need.num;
}

int32_t City::capacity(const Need& need) {
  if (need.type != "Gold" && need.type != "Elixir") return 0;
  int32_t most = 0;
  for (const Json& each : things()) {
    const JsonObject& store = each.as_object();
    const auto* const row = tables_.get<buildingsTableItem>().find(nameOf(store) + std::to_string(levelOf(store)));
    if (row) most += need.type == "Gold" ? row->MaxMoney : row->MaxFood;
  }
  return most;
}

void City::addExperience(int32_t points) {
  int32_t level = number(city_, "level"), exp = number(city_, "exp") + points;
  const auto levels = tables_.get<exp_levelsTableItem>();
  for (const auto* row = levels.find(std::to_string(level)); row && row->ExpPoints > 0 && exp >= row->ExpPoints;
       row = levels.find(std::to_string(++level)))
    exp -= row->ExpPoints;
  city_["level"] = level;
  city_["exp"] = exp;
}

Json City::asTheLoginTellsIt() {
  JsonObject told = city_;
  int64_t gold = told["gold"].to_number<int64_t>(), food = told["food"].to_number<int64_t>();
  const auto put = [](int64_t& left, int32_t most) {
    const int64_t share = std::min<int64_t>(left, most);
    left -= share;
    return share;
  };
  Json* lastVault = nullptr;
  Json* lastTank = nullptr;
  for (Json& each : told["instances"].as_array()) {
    JsonObject& thing = each.as_object();
    const auto* const row = tables_.get<buildingsTableItem>().find(nameOf(thing) + std::to_string(levelOf(thing)));
    if (!row || (row->MaxMoney == 0 && row->MaxFood == 0)) continue;
    Json& held = thing["num"];
    held = row->MaxMoney ? put(gold, row->MaxMoney) : put(food, row->MaxFood);
    (row->MaxMoney ? lastVault : lastTank) = &held;
  }
  if (lastVault) *lastVault = lastVault->to_number<int64_t>() + gold;  // more than they hold was won whole
  if (lastTank) *lastTank = lastTank->to_number<int64_t>() + food;
  told["propertyLongValue"].as_object()["LoginTime"] = toMs(request_.time);
  told["propertyIntValue"].as_object()["ResetTownHallLevel"] = townHallLevel();
  told.erase("gold");
  told.erase("food");
  return told;
}

}  // namespace Ostra
