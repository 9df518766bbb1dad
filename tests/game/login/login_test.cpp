#include "LoginTest.h"
#include "app/Platform.h"
#include "assets/GameVersionManager.h"
#include "core/KvEventManager.h"
#include "hotscript/ScreenParams.h"
#include "hotscript/proxies/IHotScriptPlayerUserData.h"
#include "net/SendJsonDataToServerHelper.h"

namespace Ostra {

using namespace HotScript::UI::Param;
using testing::ElementsAre;

TEST_F(LoginTest, EachAnswerOfTheAccountCentreIsHandled) {
  const std::string maintenance = R"({"systemStatus": 3, "channelId": null, "appToken": "", "userId": 5, "band": false,
      "createRoleFlag": 1, "servers": [], "isnewuser": false, "checkId": "", "serverId": "1", "userServers": []})";
  const struct {
    const char* name;
    std::string answer;  // JSON fields that change how the service answers the login; empty: it answers as usual
    const char* message;
    bool leadsBack;
    const char* steps;
  } kCases[] = {
      {"accepted", "", "", false, "ServerListRequest ServerListRequest_OK "},
      {"refused", R"("answer": {"errorMsg": "密码错误"})", ": 登录失败：密码错误", true,
          "ServerListRequest ServerListRequest_BackError "},
      {"failed", R"("answer": {"error": {"message": "稍后再试"}})", ": 稍后再试", true, "ServerListRequest "},
      {"maintenance", R"("answer": )" + maintenance, "Tips: The server is maintaining", true,
          "ServerListRequest ServerListRequest_OK "},
      {"status 500", R"("but": {"status": 500})", "网络异常: 没有网络。请连上网络，再试一次。", true,
          "ServerListRequest ServerListRequest_Error "},
      {"no JSON", R"("answer": "<html>")", "", false, "ServerListRequest "},
      {"incomplete", R"("answer": {"userId": 5})", "", false, "ServerListRequest "},
  };
  for (const auto& [name, answer, text, leadsBack, stepsOnTheWay] : kCases) {
    SCOPED_TRACE(name);
    if (!answer.empty()) answerOnce(kGateway, answer);
    steps.clear();
    // The client reports each step of the login only once per device. With a new prefix, it reports the steps again.
    GameConfigManager::Instance().TrackPrefix = name;
    accounts = logouts = 0;
    bool isFinished = false;
    login().RegisterLogin(false, "ann:pw", [&] { isFinished = true; });
    settle();
    EXPECT_EQ(message(), text);
    EXPECT_EQ(logouts, leadsBack);
    EXPECT_EQ(accounts, name == std::string_view("accepted"));
    EXPECT_EQ(isFinished, accounts > 0);
    EXPECT_EQ(steps, stepsOnTheWay);
  }
  EXPECT_TRUE(log.take("500"));
  EXPECT_TRUE(log.take("the account centre's answer"));
  EXPECT_TRUE(log.take("there is no 'systemStatus'"));
}

TEST_F(LoginTest, LastMaintenanceNoticeIsShown) {
  local().add(R"([{"when": {"path": "/UserServer/dwr/jsonp/UserBean/getSysMaintenanceNotice"},
      "answer": [{"title": "一", "contents": "1"}, {"title": "二", "contents": "2"}]}])");
  login().getMaintainNotice();
  settle();
  EXPECT_EQ(message(), "二: 2");
  EXPECT_EQ(logouts, 1);
}

TEST_F(LoginTest, NoRequestIsSentWithoutANetwork) {
  service<Platform>().network = NetworkKind::None;
  login().RegisterLogin(false, "ann:pw");
  EXPECT_EQ(message(), "网络异常: 没有网络。请连上网络，再试一次。");
  login().UserFastReg({});
  EXPECT_EQ(message(), "网络异常: 没有网络。请连上网络，再试一次。");
  EXPECT_EQ(logouts, 2);
  EXPECT_EQ(local().count(kGateway), 0);
}

TEST_F(LoginTest, LoginSendsAllParametersInOrder) {
  service<Platform>().deviceId = "d1";
  service<Platform>().deviceModel = "城 7&8";
  GameVersion::GameVersionManager::Instance().GameVersion = "1.2.0(5)";
  enum class Way { SDK, Own, New };
  const struct {
    Way way;
    const char* sign;
    PlatformKind platform;
    NetworkKind network;
    const char* form;
  } kCases[] = {
      {Way::SDK, "s=&", PlatformKind::Desktop, NetworkKind::Local,
          "none_android,,s=&,K27,,0,,0,1.2.0(5),1,0,,d1,12210A4E0010020100,城 7&8,,3,"},
      {Way::SDK, "a|b|c", PlatformKind::Android, NetworkKind::Mobile,
          "none_android,b,a,K27,,0,,0,1.2.0(5),1,0,ANDK,b,12210A4E0010020100,城 7&8,,2,"},
      {Way::SDK, "a|", PlatformKind::Ios, NetworkKind::Local,
          "none_android,,a,K27,,0,,0,1.2.0(5),1,0,IPHONE,,12210A4E0010020100,城 7&8,,3,"},
      {Way::Own, "阿青:a|b", PlatformKind::Android, NetworkKind::Local,
          "offical,,阿青:a|b,,,0,,0,1.2.0(5),0,0,,,12210A4E0010020100,,,,"},
      {Way::New, "", PlatformKind::Android, NetworkKind::Local, ",,,,,0,,0,1.2.0(5),0,0,,,12210A4E0010020100,,,,"},
  };
  for (const auto& [way, sign, platform, network, form] : kCases) {
    service<Platform>().kind = platform;
    service<Platform>().network = network;
    if (way == Way::New)
      login().UserFastReg({});
    else
      login().RegisterLogin(way == Way::SDK, sign);
    settle();
    const JsonObject request = local().request(way == Way::New ? kNewAccount : kGateway);
    std::string said = jsonText(request.at("param0"));
    for (int i = 1; i < 18; ++i) said += "," + jsonText(request.at(fmt::format("param{}", i)));
    EXPECT_EQ(said, form);
  }
}

TEST_F(LoginTest, AnswerSetsThePlayersIdentity) {
  GameData::PlayerData& player = PlayerInfo::Pd();
  player.ChannelId("kept");
  enter("ann:pw");
  EXPECT_EQ(player.userId(), login().rServerListData->UserId);
  EXPECT_EQ(HotScriptClassMapping::PlayerUserData->UserID(), player.userId());
  EXPECT_EQ(player.ChannelId(), "kept");  // the answer contains no channel
  EXPECT_EQ(login().ServerID, 1);
  EXPECT_TRUE(login().IsCreateRoleFlag);
}

TEST_F(LoginTest, MissingServerAddressIsReported) {
  login().BeginGame();  // ignored: there is no login yet
  enter("ann:pw");
  giveRole(1);
  const struct {
    const char* name;
    int32_t serverId;
    const char* answer;
    const char* message;
    bool leadsBack;
  } kCases[] = {
      {"unknown server", 9, nullptr, "提示: 没有收到服务器列表，请稍后再试。", false},
      {"no port", 1, R"("answer": {"host": "127.0.0.1"})",
          R"(提示: 进入游戏失败，请稍后再试。服务器返回：{"host":"127.0.0.1"})", false},
      {"status 500", 1, R"("but": {"status": 500})", "网络异常: 登录服务器没有回应。请检查网络，再试一次。", true},
      {"no JSON", 1, R"("answer": "<html>")", "", false},
  };
  for (const auto& [name, serverId, answer, text, leadsBack] : kCases) {
    SCOPED_TRACE(name);
    if (answer) answerOnce(kAddress, answer);
    logouts = 0;
    login().ServerID = serverId;
    login().BeginGame();
    settle();
    EXPECT_EQ(message(), text);
    EXPECT_EQ(logouts, leadsBack);
  }
  EXPECT_EQ(local().count(kAddress), 3);
  EXPECT_TRUE(log.take("500"));
  EXPECT_TRUE(log.take("the game server's address"));
}

TEST_F(LoginTest, NewPlayerFightsBeforeChoosingAName) {
  int battles = 0;
  battleHooks().firstBattle = [&] { ++battles; };
  const auto seeFilm = [&](const char* name) {
    frames(3);
    const Ref<TestScreen> prelude = manager().Get<TestScreen>("Panel_Prelude");
    ASSERT_TRUE(prelude);
    EXPECT_EQ(prelude->args.at(0).as<std::shared_ptr<Panel_PreludeScriptParam>>()->Mp4Name, name);
    prelude->args.at(1).as<Callback<>>()();
    manager().Close("Panel_Prelude");
    frames(3);
  };
  enter("ann:pw");
  login().BeginGame();
  seeFilm("001.mp4");
  EXPECT_EQ(battles, 1);
  EXPECT_FALSE(manager().IsShow("Panel_SetName"));
  battleHooks().endFirstBattle();
  seeFilm("002.mp4");
  EXPECT_TRUE(manager().IsShow("Panel_SetName"));
  EXPECT_EQ(battles, 1);
}

TEST_F(LoginTest, NewPlayerSeesThePreludeAndChoosesAName) {
  int refused = 0;
  KvEventManager::Inst().AddEventHandler("SetNameUICtrl.RepetOperate", [&](const ValueList&) { ++refused; });
  service<Platform>().deviceModel = "M!#1";
  enter("ann:pw");
  login().BeginGame();
  frames(3);
  const Ref<TestScreen> prelude = manager().Get<TestScreen>("Panel_Prelude");
  ASSERT_TRUE(prelude);
  const auto film = prelude->args.at(0).as<std::shared_ptr<Panel_PreludeScriptParam>>();
  EXPECT_EQ(film->ShowType, 1);
  EXPECT_EQ(film->Mp4Name, "001.mp4");
  prelude->args.at(1).as<Callback<>>()();
  frames(3);
  EXPECT_TRUE(manager().IsShow("Panel_SetName"));

  answerOnce(kNaming, R"("answer": {"reply": "-1"})");
  login().UpdateNickNameForSetNameIUICtrl("小明", "1");
  settle();
  EXPECT_EQ(refused, 1);
  answerOnce(kNaming, R"("but": {"cut": 0})");  // the answer is lost, so the client sends the same name again
  login().UpdateNickNameForSetNameIUICtrl("小 明&", "1");
  ASSERT_TRUE(stepUntil([] { return PlayerInfo::Pd().IsLogin(); }));

  EXPECT_EQ(refused, 1);
  EXPECT_EQ(local().count(kNaming), 3);
  EXPECT_EQ(local().request(kNaming).at("method"), "POST");
  EXPECT_EQ(local().request("verification").at("right"), true);
  EXPECT_EQ(local().request("1").at("group"), "0");
  EXPECT_EQ(local().request("1").at("param0"), "M1");
  EXPECT_EQ(PlayerInfo::Pd().name(), "小 明&");

  for (const std::string& secret : {std::string("ann"), std::string("0badcafe"), login().rServerListData->CheckId})
    for (const LogLine& line : log.lines()) EXPECT_THAT(line.text, Not(testing::HasSubstr(secret)));
}

// While an app store reviews the build, there is no naming screen, so the client tries another random name.
TEST_F(LoginTest, RefusedPlayerNameIsReplacedDuringTheStoreReview) {
  *GameConfigManager::IsReviewStatus = true;
  enter("ann:pw");
  PlayerInfo::Pd().CurServerInfo(login().rServerListData->ServerInfoArray[0]);
  answerOnce(kNaming, R"("answer": {"reply": "-1"})");
  login().UpdateNickNameForSetNameIUICtrl("小明", "1");
  ASSERT_TRUE(stepUntil([] { return PlayerInfo::Pd().IsLogin(); }));
  EXPECT_EQ(local().count(kNaming), 2);
  EXPECT_NE(PlayerInfo::Pd().name(), "小明");
}

TEST_F(LoginTest, AnswersAfterALogoutAreIgnored) {
  login().RegisterLogin(false, "ann:pw");
  PlayerInfo::Instance().Logout();
  settle();
  stepAWhile();
  EXPECT_EQ(accounts, 0);

  // Simulates an answer that was read before the logout closed the connection, but is handled after the logout.
  SendJsonDataToServerHelper::Instance().responseMessage(
      ServerJsonPackage(R"({"messageType": "1", "error": 1, "data": {"city": {"name": "小明", "level": 1}}})"));
  frames(3);
  EXPECT_FALSE(PlayerInfo::Pd().IsLogin());
}

// The first login is never answered. Its time-out must not end the second login.
TEST_F(LoginTest, TimeOutOfTheFirstLoginDoesntEndTheSecond) {
  enter("ann:pw");
  giveRole(1);
  local().add(R"({"when": {"message": "1"}, "but": {"silent": true}, "times": 1})");
  login().BeginGame();
  ASSERT_TRUE(stepUntil([&] { return local().count("1") == 1; }));
  login().BeginGame();
  ASSERT_TRUE(stepUntil([] { return PlayerInfo::Pd().IsLogin(); }));
  settle();
  frames(25, 1);  // waits longer than the time-out of the first login
  EXPECT_TRUE(PlayerInfo::Pd().IsLogin());
}

TEST_F(LoginTest, FirstScreenDependsOnTheFirstMission) {
  std::string view;
  login().EnterCity = [&](const PlayerSceneParam& param) {
    view = param.OpenUIID + (param.InInternal ? "inside" : "");
    if (param.UIParams.empty()) return;
    const auto map = param.UIParams[0].as<std::shared_ptr<Panel_WorldMapParam>>();
    view += " " + map->MoveToMissionListID;
  };
  ScriptDomain& module = *HotScriptManager::Instance().appdomain();
  const HotObject missions = module.type("HotScript.GameModule.Mission.Helper");
  const struct {
    int passed;  // number of stages that are won in the mission
    bool jumpOverGuide;
    const char* view;
  } kCases[] = {{2, false, "Panel_WorldMap Exp_Mission_1"}, {3, false, "inside"}, {4, false, "inside"}, {5, false, ""},
      {0, true, ""}};
  for (const auto& [passed, jumpOverGuide, expected] : kCases) {
    GameConfigManager::Instance().JumpOverGuide = jumpOverGuide;
    module.run(fmt::format("Test = {{Status = function(_, stage) return tonumber(stage:sub(-1)) <= {} and 3 or 0 end}}",
                   passed),
        "test");
    missions.set("GetStageStatusType", module.global("Test").get("Status"));
    view = "none";
    PlayerInfo::Instance().OnLogin();
    EXPECT_EQ(view, expected) << passed;
  }
}

TEST_F(LoginTest, CountdownShowsMinutesAndSeconds) {
  std::vector<std::string> texts;
  login().OnBeAgainstCountDownStr += [&](const std::string& text) {
    if (texts.empty() || texts.back() != text) texts.push_back(text);
  };
  hooks().loginCoolDown(61'500);
  EXPECT_EQ(login().BeAgainstCountDown, 61.5f);
  frames(700);
  ASSERT_EQ(texts.size(), 63u);  // the countdown shows 1:1, 1:0, 59 to 0, and an empty text
  EXPECT_EQ(texts[0], "请稍等1:1，再登录");
  EXPECT_EQ(texts[1], "请稍等1:0，再登录");
  EXPECT_EQ(texts[2], "请稍等59s，再登录");
  EXPECT_EQ(texts[61], "请稍等0s，再登录");
  EXPECT_EQ(texts[62], "");
}

}  // namespace Ostra
