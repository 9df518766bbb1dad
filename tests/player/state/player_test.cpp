#include "account/PlayerInfo.h"
#include "core/HandOvers.h"
#include "module/ModuleTest.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"

namespace Ostra {

namespace {

class PlayerTest : public ModuleTest {
protected:
  PlayerTest() {
    loadTables();
    LanguageManager::Init();
    handOvers().alert = [this](const HandOvers::Alert& dialog) { alert = dialog.content; };
    info.OnLogin += [this] { ++logins; };
  }

  static Json answer(std::string_view city) {
    return parseJson(fmt::format(R"({{"data": {{"city": {}}}}})", city), "");
  }

  PlayerInfo& info = PlayerInfo::Instance();
  GameData::PlayerData& player = PlayerInfo::Pd();
  std::string alert;
  int logins = 0;
};

constexpr const char* kCity = R"({"name": "小明", "level": 7, "propertyLongValue": {"LoginTime": 1700000000000}})";

}  // namespace

TEST_F(PlayerTest, ALoginTellsWhoPlaysAndALogoutForgetsIt) {
  player.CurServerInfo({.Id = 7, .Name = "晨曦谷"});
  player.SetUserID(123);
  info.Login(answer(kCity));
  EXPECT_EQ(logins, 1);
  EXPECT_TRUE(player.IsLogin());
  EXPECT_EQ(player.name(), "小明");
  EXPECT_EQ(player.level(), 7);
  EXPECT_EQ(player.UserLongId(), 1'230'000'007);
  wallTime += std::chrono::seconds(5);
  EXPECT_EQ(info.ServerTime() - info.LogingameTime(), std::chrono::seconds(5));

  info.Logout();
  EXPECT_FALSE(player.IsLogin());
  EXPECT_EQ(player.name(), "");
  EXPECT_EQ(player.level(), 0);
  EXPECT_EQ(player.UserLongId(), 0);
  EXPECT_EQ(player.CurServerInfo(), nullptr);
}

TEST_F(PlayerTest, AnAnswerThatCantBeReadLeadsBack) {
  for (const char* city : {"null", R"({"name": "小明"})", R"({"name": "小明", "level": "high"})"}) {
    alert.clear();
    info.Login(answer(city));
    EXPECT_EQ(alert, "读取数据出错，请重新登录。");
    EXPECT_TRUE(log.take("Reading the answer to the login"));
  }
  EXPECT_EQ(logins, 0);
}

TEST_F(PlayerTest, TheModuleTakesItsPartOfTheAnswer) {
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
  info.Login(parseJson(R"({"data": {"gift": "lantern", "city": {"name": "小明", "level": 7, "guides": [1, "2"],
      "propertyStringValue": {"NowGuide": "3_1"}}}})",
      ""));
  EXPECT_EQ(logins, 0);
  frames(4);
  EXPECT_EQ(logins, 1);
  EXPECT_EQ(HotScriptManager::Instance().Invoke<std::string>("Heard", "All"),
      "begins, records of 123, city of 小明, guides 1 2 3_1, activities, lantern");
}

// The module holds the login until it calls back.
TEST_F(PlayerTest, AModuleThatNeverCallsBackIsGivenUp) {
  ASSERT_TRUE(load(moduleText("content/module")));
  Domain& module = *HotScriptManager::Instance().appdomain();
  module.run("Test = {Wait = function(self, city, finished) return function() end end}", "test");
  module.type("HotScript.GameData.GameDataManager").set("InitFromCityJson", module.global("Test").get("Wait"));

  info.Login(answer(kCity));
  frames(10);
  info.Logout();
  frames(400);
  EXPECT_EQ(alert, "");

  info.Login(answer(kCity));
  frames(400);
  EXPECT_EQ(alert, "读取数据出错，请重新登录。");
  EXPECT_EQ(logins, 0);
  EXPECT_TRUE(log.take("didn't take it within 30 seconds"));
}

TEST_F(PlayerTest, ScriptsReachThePlayer) {
  const auto module = Domain::make();
  module->run(R"(
      local player = native.PlayerInfo.Pd()
      Test = {names = 0}
      player.OnChangePlayerName:add(function() Test.names = Test.names + 1 end)
      function Test.read()
        return player:name() .. player:level() .. player.CurServerInfo().name .. native.PlayerInfo.Instance():ServerTime()
      end)",
      "test");
  player.CurServerInfo({.Id = 7, .Name = "晨曦谷"});
  info.Login(answer(kCity));
  const HotObject test = module->global("Test");
  EXPECT_EQ(test.call("read"), Value("小明7晨曦谷1700000000000"));
  EXPECT_EQ(test.get("names"), Value(1));
}

}  // namespace Ostra
