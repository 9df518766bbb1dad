#include "account/PlayerDataSnapshot.h"
#include "account/PlayerInfo.h"
#include "account/PlayerServices.h"
#include "buildings/BuildingData.h"
#include "buildings/MapRawData.h"
#include "core/Hooks.h"
#include "heroes/HeroData.h"
#include "heroes/PlayerBattleSkillData.h"
#include "heroes/PlayerHeroData.h"
#include "heroes/SoldierModel.h"
#include "module/ModuleTest.h"
#include "player/CityAnswer.h"
#include "state/EquipmentModel.h"
#include "state/UserBuffManager.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"

namespace Ostra {

namespace {

class LoginTest : public ModuleTest {
protected:
  LoginTest() {
    loadTables();
    LanguageManager::Init();
    hooks().alert = [this](const Hooks::Alert& dialog) { alert = dialog.content; };
    for (const StartupStep& service : playerServices()) service.start();
    info.OnLogin += [this] { ++logins; };
  }
  void login(Json city) {
    info.Login(loginReply(std::move(city)));
    frames(5);
  }

  PlayerInfo& info = PlayerInfo::Instance();
  GameData::PlayerData& player = PlayerInfo::Pd();
  std::string alert;
  int logins = 0;
};

// A city with two vaults, a mine, a defending hero with a sword and a soldier, and examples of other data. One building
// and one item are unknown.
Json grownCity() {
  Json city = cityAnswer();
  JsonObject& all = city.as_object();
  for (const char* const part :
      {R"({"gem": 500, "exp": 1234, "tokens": [{"type": "Tok_1", "num": 30}, {"type": "Tok_odd", "num": 1}]})",
          R"({"equipments": [{"instanceId": "77", "codeName": "Equ_tiejian", "level": 5, "advanceCount": 1,
               "speciality": []}]})",
          R"({"units": [{"instanceId": 88, "codeName": "Uni_daodun", "level": 2, "isLock": 0, "speciality": []}]})",
          R"({"item": {"goods": [{"type": "Ite_AP_1", "num": 4}, {"type": "Ite_gone", "num": 1}]}})",
          R"({"heroFragments": [{"codeName": "Fra_Her_yunque", "num": 12}]})",
          R"({"defenseLineup1": {"lineupHeros": [{"attackIndex": 1, "heroId": 9007199254740993, "instanceId": 0,
               "pos": {"x": 12, "y": 14}}], "spells": []}})",
          R"({"buffs": [{"instanceId": 5, "startTime": 1700000000000, "endTime": 1700000900000, "scope": "City",
               "codename": "APMax", "buffId": "Buff_Feat_APMax_1"}]})"}) {
    const Json more = parseJson(part, part);
    for (const auto& [key, value] : more.as_object()) all[key] = value;
  }
  const Json buildings = parseJson(R"([
      {"pos": {"x": 10, "y": 10}, "codename": "GoldVault", "level": 1, "instanceId": 11, "num": 300,
        "taskList": [], "buffs": []},
      {"pos": {"x": 14, "y": 10}, "codename": "GoldVault", "level": 2, "instanceId": 12, "num": 500,
        "taskList": [{"codename": "TaskBuilding", "targetLevel": 3, "startTime": 1700000000000, "taskType": 1}],
        "buffs": []},
      {"pos": {"x": 18, "y": 10}, "codename": "GoldMine", "level": 1, "instanceId": 13, "tmpStorageValue": 40,
        "taskList": [], "buffs": [{"instanceId": "1", "startTime": 1700000000000,
          "endTime": 1700000900000, "scope": "Building"}]},
      {"pos": {"x": 5, "y": 5}, "codename": "NoSuchThing", "level": 1, "instanceId": 14, "taskList": [], "buffs": []}])",
      "buildings");
  JsonArray& instances = all["instances"].as_array();
  instances.insert(instances.end(), buildings.as_array().begin(), buildings.as_array().end());
  instances[2].as_object()["heros"] = parseJson(R"([{"instanceId": 9007199254740993, "codeName": "Her_yunque",
      "level": 9, "advanceCount": 2, "defense1Status": 1, "supportUnitIds": [88], "equipmentIds": [77]}])",
      "heroes");
  return city;
}

// A field of a singleton that scripts can access.
struct SingletonField {
  std::string name;
  const Type& type;
  void* value;
};
std::vector<SingletonField> singletonFields() {
  static const std::set<std::string_view> kOfTables = {"MaxTalentColumn", "FeatLevelTalentList"};
  static const std::set<std::string_view> kOfTheDevice = {
      "GameConfigManager", "GameData::ClientData", "GameVersion::GameVersionManager"};
  std::vector<SingletonField> all;
  for (const Type* type : Type::all()) {
    const Member* const instance = type->hasMemberTable() ? type->method("Instance", 0) : nullptr;
    if (!instance || !instance->isStatic || kOfTheDevice.contains(type->name())) continue;
    const Value one = instance->invoke(nullptr, instance->method, {});
    if (!one.sharedObject()) continue;  // skips components
    for (const Member* field : type->fields())
      if (!field->constant && !field->type().calling() && !kOfTables.contains(field->name))
        all.push_back({fmt::format("{}::{}", type->name(), field->name), field->type(),
            type->find(one.sharedObject()->object.get(), *field)});
  }
  return all;
}
std::map<std::string, std::string> singletonValues() {
  std::map<std::string, std::string> all;
  for (const SingletonField& kept : singletonFields()) all[kept.name] = writeJson(kept.type.write(kept.value));
  return all;
}
void fill(const Type& type, void* value) {
  ReadContext reading("something");
  if (const Type::ListFunctions* entries = type.entries())
    entries->resize(value, 1);
  else if (type.info() == typeid(std::string))
    type.read("something", value, reading);
  else if (type.info() == typeid(int32_t))
    type.read(77, value, reading);
  else if (type.info() == typeid(bool))
    type.read(true, value, reading);
}

}  // namespace

TEST_F(LoginTest, LoginLoadsThePlayersDataAndLogoutClearsIt) {
  player.CurServerInfo({.Id = 7, .Name = "晨曦谷"});
  player.SetUserID(123);
  login(cityAnswer());
  EXPECT_EQ(logins, 1) << alert;
  EXPECT_TRUE(player.IsLogin());
  EXPECT_EQ(player.name(), "小明");
  EXPECT_EQ(player.level(), 7);
  EXPECT_EQ(player.UserLongId(), 1'230'000'007);
  EXPECT_EQ(info.LogingameTime(), TimeHelper::JavaLongTimeToDateTime(1'700'000'000'000));
  const WallTime before = info.ServerTime();
  wallTime += std::chrono::seconds(5);
  EXPECT_EQ(info.ServerTime() - before, std::chrono::seconds(5));

  info.Logout();
  EXPECT_FALSE(player.IsLogin());
  EXPECT_EQ(player.name(), "");
  EXPECT_EQ(player.level(), 0);
  EXPECT_EQ(player.UserLongId(), 0);
  EXPECT_EQ(player.CurServerInfo(), nullptr);
}

TEST_F(LoginTest, LoginLoadsAllPartsOfTheCity) {
  login(grownCity());
  ASSERT_EQ(logins, 1) << alert;
  EXPECT_TRUE(log.take("Ite_gone is not in the table"));

  EXPECT_EQ(player.gold(), 800);
  EXPECT_EQ(player.max_gold(), 90'000);  // 20,000 and 70,000 from the two vaults
  EXPECT_EQ(player.GetTok("Tok_1"), 30);
  EXPECT_EQ(player.max_ap(), 67);  // 60, plus 5 for each 5 levels, plus 2 for each official rank
  player.RefreshApMax();
  EXPECT_EQ(player.max_ap(), 67 + 5) << "includes 5 points from a buff";
  EXPECT_EQ(PlayerInfo::HasNum("Ite", "Ite_AP_1"), 4);
  EXPECT_EQ(PlayerInfo::HasNum("Fra", "Fra_Her_yunque"), 12);
  EXPECT_EQ(UserBuff::UserBuffManager::Instance().GetBuffItem("APMax").AddValue, 5);

  const auto hero = info.GetCityHeroIdByPos(12, 14);
  ASSERT_TRUE(hero);
  EXPECT_EQ(hero->GUID, 9'007'199'254'740'993);
  EXPECT_EQ(hero->EquipmentIds[0]->BindingHeroData(), hero);
  EXPECT_EQ(hero->AddditionSoldier[0]->GUID, 88);

  const MapRawData& city = *info.MapRawData();
  EXPECT_EQ(city.GetBuildingNum(BuildTID::DB_GoldVault), 2);
  const auto vault = city.GetByBuildID(12);
  EXPECT_EQ(vault->is_Creating, 2);
  EXPECT_EQ(vault->BuildSecond, 600);
  const auto mine = city.GetByBuildID(13);
  EXPECT_EQ(mine->stored_glod, 40);
  EXPECT_EQ(mine->BuffList.size(), 1u);
  EXPECT_EQ(city.GetByBuildID(14), nullptr);

  player.AddGold(100);  // all gold is now spread evenly over both vaults
  EXPECT_EQ(vault->stored_glod, 450);
  EXPECT_EQ(city.GetByBuildID(11)->stored_glod, 450);
}

static Json cityThatStudies(const char* tactic) {
  Json city = cityAnswer();
  city.as_object()["instances"].as_array().push_back({{"pos", {{"x", 5}, {"y", 5}}}, {"codename", "TechLab"},
      {"level", 1}, {"instanceId", 15}, {"taskList", JsonArray()}, {"buffs", JsonArray()},
      {"techLabLevels", JsonArray()}, {"levelUpCodeName", tactic}, {"lasttime", 1'700'000'300'000}});
  return city;
}

TEST_F(LoginTest, StudyOfAnUnknownTacticIsIgnored) {
  login(cityThatStudies("Spe_gone"));
  EXPECT_TRUE(log.take("Spe_gone"));
  EXPECT_EQ(logins, 1) << alert;
  EXPECT_EQ(PlayerBattleSkillData::Instance().StudySkillKey, "");
}

// The visitor's client must not report the end of a study in the visited city.
TEST_F(LoginTest, StudyBelongsToTheLoadedCity) {
  login(cityThatStudies("Spe_huojian"));
  info.InitFormVisitPlayerJson(ServerJsonPackage(writeJson(cityThatStudies("Spe_zhiliao"))), {});
  frames(5);
  EXPECT_FALSE(info.IsMyCity()) << alert;
  const PlayerBattleSkillData& tactics = PlayerBattleSkillData::Instance();
  EXPECT_EQ(tactics.StudySkillKey, "Spe_zhiliao");
  EXPECT_FALSE(tactics.StudyTime.OnFinish) << "a visitor doesn't report the end of the study";
  info.InitFromLoginJson(loginReply(cityAnswer()), {});
  frames(5);
  EXPECT_EQ(tactics.StudySkillKey, "") << "the player's own city has no study";
}

TEST_F(LoginTest, LoginClearsTheDataOfThePreviousPlayer) {
  login(cityAnswer());
  const std::string fresh = writeJson(PlayerDataSnapshot::ToJson());
  const auto first = singletonValues();
  for (const SingletonField& kept : singletonFields()) fill(kept.type, kept.value);
  EXPECT_NE(singletonValues(), first);
  info.Logout();
  login(grownCity());
  EXPECT_NE(writeJson(PlayerDataSnapshot::ToJson()), fresh);
  EXPECT_TRUE(log.take("Ite_gone"));
  info.Logout();
  login(cityAnswer());
  EXPECT_EQ(writeJson(PlayerDataSnapshot::ToJson()), fresh);
  for (const auto& [name, value] : singletonValues()) EXPECT_EQ(value, first.at(name)) << name;
  EXPECT_EQ(logins, 3);
}

TEST_F(LoginTest, ReturnHomeUsesOnlyTheNewestAnswer) {
  login(cityAnswer());
  int arrivals = 0;
  Json city = cityAnswer();
  for (const int gems : {1, 2}) {
    city.as_object()["gem"] = gems;
    info.InitFromLoginJson(loginReply(city), [&] { ++arrivals; });
  }
  frames(5);
  EXPECT_EQ(arrivals, 1);
  EXPECT_EQ(player.Gem(), 2);
}

TEST_F(LoginTest, UnreadableAnswerCancelsTheLogin) {
  using Change = void (*)(JsonObject& city);
  const std::pair<Change, const char*> faults[] = {
      {[](JsonObject& city) { city.stable_erase("level"); }, "'level' is missing"},
      {[](JsonObject& city) { city["gem"] = "many"; }, "'gem' isn't a whole number"},
      {[](JsonObject& city) { city["instances"] = "none"; }, "'instances' isn't a list"},
      {[](JsonObject& city) { city["instances"].as_array()[0].as_object().stable_erase("pos"); }, "'pos' is missing"},
      {[](JsonObject& city) { city["propertyIntValue"].as_object()["Honor"] = "high"; }, "Honor"},
  };
  for (const auto& [change, told] : faults) {
    Json city = cityAnswer();
    change(city.as_object());
    alert.clear();
    login(city);
    EXPECT_EQ(alert, "没能读出您的城。请重新登录；还不行，就点登录界面的“修复”。") << told;
    EXPECT_TRUE(log.take(told)) << told;
  }
  EXPECT_EQ(logins, 0);
  EXPECT_FALSE(player.IsLogin());
}

// If any part of the answer is damaged, the login still succeeds or ends with a message, and no wait mask remains.
TEST_F(LoginTest, DamagedAnswerNeverBlocksThePlayer) {
  const Json city = grownCity();
  std::vector<std::string> places;  // the path of each value in the answer, such as "/instances/0/pos"
  const std::function<void(const Json&, const std::string&)> collect = [&](const Json& value,
                                                                           const std::string& place) {
    if (!place.empty()) places.push_back(place);
    if (const JsonObject* const object = value.if_object())
      for (const auto& entry : *object) collect(entry.value(), place + "/" + std::string(entry.key()));
    if (const JsonArray* const list = value.if_array())
      for (size_t i = 0; i < list->size(); ++i) collect((*list)[i], place + "/" + std::to_string(i));
  };
  collect(city, "");
  int waiting = 0;
  hooks().setWaitMaskActive = [&](bool isOpen) { waiting += isOpen ? 1 : -1; };
  for (size_t i = 0; i < places.size(); ++i) {
    const Json wrong[] = {"?", -1, nullptr};
    Json damaged = city;
    damaged.at_pointer(places[i]) = wrong[i % 3];
    alert.clear();
    logins = 0;
    login(damaged);
    EXPECT_EQ(logins, alert.empty() ? 1 : 0) << places[i];
    ASSERT_EQ(waiting, 0) << places[i];
    info.Logout();
    log.clear();
  }
}

TEST_F(LoginTest, ScriptModuleReceivesTheDataOfTheLogin) {
  ASSERT_TRUE(loadWith(R"(
    local told = {}
    local function tell(...) told[#told + 1] = table.concat({...}, " ") end
    class("Heard").All = function() return table.concat(told, ", ") end
    local Data = single "HotScript.GameData.GameDataManager"
    function Data:Init() tell("begins") end
    function Data:LoadLocalData(user) tell("records of", user) end
    function Data:InitFromCityJson(city, finished)
      return function() coroutine.yield() tell("city of", city.name) finished() end
    end
    function Data:InitPlayerActivityData(data)
      return function() tell("activities") coroutine.yield() tell(data.gift) end
    end
    local Guides = single "HotScript.GameModule.PlayerGuide.PlayerGuideManager"
    function Guides:InitPlayerGuide(finished, step) tell("guides", finished[1], finished[2], step) end
  )"));
  player.SetUserID(123);
  Json city = cityAnswer();
  city.as_object()["guides"] = {1, "2"};
  city.as_object()["propertyStringValue"].as_object()["NowGuide"] = "3_1";
  Json reply = loginReply(city).Json();
  reply.as_object()["data"].as_object()["gift"] = "lantern";
  info.Login(ServerJsonPackage(writeJson(reply)));
  frames(10);
  EXPECT_EQ(logins, 1);
  EXPECT_EQ(HotScriptManager::Instance().Invoke<std::string>("Heard", "All"),
      "begins, records of 123, city of 小明, guides 1 2 3_1, activities, lantern");
}

// The login waits until the script module calls back, but not longer than 30 seconds.
TEST_F(LoginTest, LoginTimesOutIfTheScriptModuleNeverCallsBack) {
  ASSERT_TRUE(load(moduleText("content/module")));
  ScriptDomain& module = *HotScriptManager::Instance().appdomain();
  module.run("Test = {Wait = function(self, city, finished) return function() end end}", "test");
  module.type("HotScript.GameData.GameDataManager").set("InitFromCityJson", module.global("Test").get("Wait"));

  info.Login(loginReply(cityAnswer()));
  frames(10);
  info.Logout();
  frames(400);
  EXPECT_EQ(alert, "");

  info.Login(loginReply(cityAnswer()));
  frames(400);
  EXPECT_EQ(alert, "没能读出您的城。请重新登录；还不行，就点登录界面的“修复”。");
  EXPECT_EQ(logins, 0);
  EXPECT_TRUE(log.take("didn't finish reading the login's answer within 30 seconds"));
}

TEST_F(LoginTest, ScriptsCanReadThePlayersData) {
  const auto module = ScriptDomain::make();
  module->run(R"(
      local player = native.PlayerInfo.Pd()
      Test = {names = 0}
      player.OnChangePlayerName:add(function() Test.names = Test.names + 1 end)
      function Test.read()
        return player:name() .. player:level() .. player:CurServerInfo().name .. native.PlayerInfo.Instance():ServerTime()
      end)",
      "test");
  player.CurServerInfo({.Id = 7, .Name = "晨曦谷"});
  login(cityAnswer());
  const HotObject test = module->global("Test");
  EXPECT_EQ(test.call("read"), Value("小明7晨曦谷1700000000400"));
  EXPECT_EQ(test.get("names"), Value(1));
}

}  // namespace Ostra
