#include "account/PlayerInfo.h"
#include "app/OperatingSystem.h"
#include "app/Platform.h"
#include "channels/Channel.h"
#include "channels/ChannelEvents.h"
#include "channels/GameAnalytics.h"
#include "channels/PayParams.h"
#include "core/GameConfigManager.h"
#include "net/HttpRequestManager.h"
#include "net/ServiceTest.h"
#include "scenes/GameScenes.h"
#include "scenes/SceneHooks.h"
#include "state/CityPropertyValueData.h"
#include "ui/ScreenTest.h"

namespace Ostra {
namespace {

using testing::ElementsAre;
using enum PlatformKind;

// Tests the editions. The publisher's SDK is a double that records its calls, except for those that only ask for a
// value.
class EditionTest : public WithService<ScreenTest> {
protected:
  EditionTest() {
    local().add(R"([{"when": {"path": "*/initInfoVO"}, "answer": "ok"},
        {"when": {"path": "*/AliPayCreate"}, "answer": "an order"},
        {"when": {"path": "*/TevCreate"}, "answer": {"orderid": 17}},
        {"when": {"path": "*"}, "answer": {"CporderID": "c1", "orderID": "o1", "extension": {"x": 1}}}])");
    sceneHooks().firstScene = [this] {
      ++logins;
      return std::make_shared<PlainEngineScene>("Showroom");
    };
    OstraHttp::HttpRequestManager::Instance().Init();
    GameConfigManager::Instance().CurrentServerPath = local().address() + "/UserServer/dwr/{0}";
    deviceSDKs().call = [this](const std::string& sdk, const std::string& method, const SDKArguments& arguments) {
      if (method.starts_with("Get_")) return Value(method.substr(4));
      std::string line;
      for (const auto& [name, value] : arguments) line += (line.empty() ? "" : ", ") + written(value);
      sdkCalls.push_back(method + "(" + line + ")");
      EXPECT_EQ(sdk, sdk_);
      return Value();
    };
    loginHooksForPublishers().registerLogin = [this](const std::string& sign, const Callback<>& done) {
      sdkCalls.push_back("-> login with " + sign);
      done();
    };
    loginHooksForPublishers().isNewUser = [] { return true; };
    for (const char* const screen : {"Panel_Login", kQuestion}) declare(screen);
  }

  void setPlayerData() {
    GameData::PlayerData& player = PlayerInfo::Pd();
    player.SetUserID(7);
    player.CurServerInfo({.Id = 3, .Name = "晨曦谷", .URL = "http://game/dwr"});
    player.SetLevel(5);
    player.SetName("小明");
    GameData::CityPropertyValueData::Instance().SetLongValue(CityPropertyValueType::CreateTime, 1500);
    session().setLogin(true);
  }

  // Returns a value as text. Texts are in quotes, and numbers have their type, because the SDKs distinguish them.
  std::string written(const Value& value) {
    if (value == Value(std::string(kExtension))) return "'EXT'";
    if (value == Value(std::to_string(session().serverNowMilliseconds()))) return "'NOW'";
    if (value.is<std::string>()) {
      std::string text = value.as<std::string>();
      const std::string centre = local().address() + "/UserServer";
      if (text.starts_with(centre)) text.replace(0, centre.size(), "CENTRE");
      return "'" + text + "'";
    }
    return value.text() + (value.is<float>() ? "f" : value.is<int64_t>() ? "l" : "");
  }

  static PayParams order() {
    return {.ProductID = "pay_1",
        .ProductName = "60颗钻石",
        .ProductDesc = "小&大",
        .IAP = "gem.60",
        .CurrencyType = "CNY",
        .PriceMinute = 99,
        .Price = 0.99f,
        .ratio = 60,
        .coinNum = 60,
        .serverID = 3,
        .serverName = "晨曦谷",
        .userID = "7",
        .roleID = "70000003",
        .roleName = "x&money=1",
        .roleLevel = 5,
        .vip = "0",
        .orderID = "now_70000003",
        .extension = kExtension};
  }

  void begin(ChannelType type, PlatformKind platform) {
    setPlayerData();
    service<Platform>().kind = platform;
    const Edition& edition = *Edition::find(type);
    sdk_ = edition.sdk;
    channel.emplace(edition);
    channel->Init();
  }
  void end() {
    channel.reset();
    if (const Ref<Object> listener = findObject(sdk_)) destroy(listener);
    frames(2);
  }
  void answer(const char* method, const char* text = "") { service<OperatingSystem>().message(sdk_, method, text); }
  std::vector<std::string> takeCalls() { return std::exchange(sdkCalls, {}); }

  static constexpr const char* kQuestion = "Dialog_MessageUI";
  static constexpr const char* kExtension = R"({"a":70000003,"b":"pay_1","c":null,"d":null,"e":null})";
  std::optional<Channel> channel;
  std::vector<std::string> sdkCalls;
  int logins = 0;

private:
  std::string sdk_;
};

// The calls to the publisher's SDK that the test expects at each step. `keys`: the player opens the publisher's pages,
// and then presses the back key.
struct ExpectedSDKCalls {
  ChannelType type;
  PlatformKind platform;
  std::vector<std::string> login, reports, pay, keys, change, logout;
  bool asks = true;  // the game itself asks whether the player wants to quit
};

const std::vector<std::string> kOwnLogin = {"Login()", "-> login with sign|7"};

const ExpectedSDKCalls kExpectedCalls[] = {
    {ChannelType::none_android, Android, {}, {}, {"ALiPayPay('an order')"}},
    {ChannelType::none_ios, Ios, {}, {}, {"Pay('gem.60', 'http://game/servlet/IOSPay', '70000003')"}},
    {ChannelType::aoslnt, Android, kOwnLogin,
        {"SubmitInfo(1, 3, '晨曦谷', '70000003', '小明', '5', '0', '0', 1500l)",
            "SubmitInfo(2, 3, '晨曦谷', '70000003', '小明', '5', '0', '0', 1500l)",
            "SubmitInfo(3, 3, '晨曦谷', '70000003', '小明', '5', '0', '0', 1500l)",
            "SubmitInfo(4, 3, '晨曦谷', '70000003', '小明', '5', '0', '0', 1500l)"},
        {"Pay('60颗钻石', '小&大', 'gem.60', 0.99f, 60, 1, 60, '3', '晨曦谷', '70000003', 'x&money=1', 5, '0', 'c1', "
         "'o1', '{\"x\":1}')"},
        {}, {"SwitchAcc()"}, {"SwitchAcc()"}, false},
    {ChannelType::aoszj, Android, kOwnLogin, {"ChangeLevel('5', '', '3')"},
        {"Pay('60颗钻石', '小&大', '70000003', 'gem.60', 99, 'EXT')"}, {"Quit()"}, {"Logout()", "Login()"},
        {"Logout()"}, false},
    {ChannelType::aostev, Android, kOwnLogin, {"GameCreatePlayer()"},
        {"Pay('17', 'gem.60', '60颗钻石', 0.99f, 'CNY', '')"}, {"Personal()"}, {"ChangeAccount()"}, {"Logout()"},
        false},
    {ChannelType::aosvenn, Android, kOwnLogin,
        {"SubmitInfo(1, 3, '晨曦谷', '70000003', '小明', '5', '0', 1500l, 1500l, '0')",
            "SubmitInfo(2, 3, '晨曦谷', '70000003', '小明', '5', '0', 1500l, 1500l, '0')",
            "SubmitInfo(3, 3, '晨曦谷', '70000003', '小明', '5', '0', 1500l, 1500l, '0')",
            "SubmitInfo(4, 3, '晨曦谷', '70000003', '小明', '5', '0', 1500l, 1500l, '0')"},
        {"Pay('pay_1', '60颗钻石', '小&大', 'gem.60', 99f, 60, 1, 0, '3', '晨曦谷', '70000003', 'x&money=1', 5, "
         "'CENTRE/servlet/RvPay', '0', 'CNY', 'EXT')"},
        {"Quit()"}, {"Logout()", "Login()"}, {"Logout()"}, false},
    {ChannelType::aosykpla, Android, {"Login()", "-> login with sign|7", "GameRegistered()"},
        {"SubmitInfo('70000003', '小明', '5', '晨曦谷', '0')", "GameStart()",
            "SubmitInfo('70000003', '小明', '5', '晨曦谷', '0')", "SubmitInfo('70000003', '小明', '5', '晨曦谷', '0')",
            "SubmitInfo('70000003', '小明', '5', '晨曦谷', '0')", "Levelup(5)"},
        {"Pay('60颗钻石', 'gem.60', 0.99f, 'now_70000003', 'EXT', '70000003', 'x&money=1', 5, '晨曦谷', '0')"}, {},
        {"Logout()", "Login()"}, {"Logout()"}},
    {ChannelType::ioslnt, Ios, kOwnLogin,
        {"SubmitInfo(1, '70000003', '小明', '5', 'NOW', '3', '晨曦谷', '0', '1500')",
            "SubmitInfo(2, '70000003', '小明', '5', 'NOW', '3', '晨曦谷', '0', '1500')",
            "SubmitInfo(4, '70000003', '小明', '5', 'NOW', '3', '晨曦谷', '0', '1500')"},
        {"Pay('70000003', 'x&money=1', 5, '3', '晨曦谷', 'o1', 'gem.60', '60颗钻石', '小&大', 99, '{\"x\":1}', 60)"},
        {}, {"Logout()", "Login()"}, {"Logout()"}},
    {ChannelType::ioszj, Ios, kOwnLogin, {}, {"Pay('gem.60', 0.99f, 'EXT')"}, {}, {"Logout()", "Login()"},
        {"Logout()"}},
    {ChannelType::iostev, Ios, kOwnLogin, {"GameCreatePlayer()"},
        {"Pay('17', 'gem.60', '60颗钻石', '小&大', 0.99f, 'CNY')"}, {"Personal()"}, {"ChangeAccount()"}, {"Logout()"}},
};

TEST_F(EditionTest, EachEditionMakesTheExpectedCallsToItsSDK) {
  for (const ExpectedSDKCalls& expected : kExpectedCalls) {
    SCOPED_TRACE(Edition::find(expected.type)->channelId);
    begin(expected.type, expected.platform);
    channel->Login();
    if (!expected.login.empty()) answer("LoginSuccess", "sign|7");
    EXPECT_EQ(takeCalls(), expected.login);

    PlayerInfo& info = PlayerInfo::Instance();
    info.OnLoginServerInfo();
    info.OnCreatePlayer();
    info.OnLogin();
    PlayerInfo::Pd().OnLevelup();
    EXPECT_EQ(takeCalls(), expected.reports);

    channel->Pay(order());
    EXPECT_TRUE(stepUntil([&] { return !sdkCalls.empty(); }));
    EXPECT_EQ(takeCalls(), expected.pay);

    channel->Personal();
    channel->Quit();
    EXPECT_EQ(takeCalls(), expected.keys);
    EXPECT_EQ(manager().IsShow(kQuestion), expected.asks);
    if (expected.asks) manager().Close(kQuestion);
    channel->ChangeAccount();
    EXPECT_EQ(takeCalls(), expected.change);
    channel->Logout(false);
    EXPECT_EQ(takeCalls(), expected.logout);
    end();
  }
}

// On a desktop, every edition uses the game's own accounts and sells nothing.
TEST_F(EditionTest, DesktopUsesTheGamesAccountsAndSellsNothing) {
  for (const ExpectedSDKCalls& expected : kExpectedCalls) {
    SCOPED_TRACE(Edition::find(expected.type)->channelId);
    begin(expected.type, Desktop);
    channel->Login();
    EXPECT_TRUE(manager().IsShow("Panel_Login"));
    manager().Close("Panel_Login");
    frames(5);
    EXPECT_FALSE(channel->CanPay());
    channel->Pay(order());
    channel->SubmitInfo(SubmitInfoParams::kLogin);
    channel->Personal();
    const int before = logins;
    channel->Quit();
    EXPECT_TRUE(manager().IsShow(kQuestion));
    manager().Close(kQuestion);
    channel->ChangeAccount();
    EXPECT_TRUE(manager().IsShow("Panel_Login"));
    channel->Logout(false);
    frames(60);
    EXPECT_EQ(logins, before + 1);
    end();
  }
  stepAWhile();
  EXPECT_THAT(sdkCalls, ElementsAre());
  EXPECT_EQ(local().requests().size(), 0u);
}

TEST_F(EditionTest, OrderUrlEscapesItsParameters) {
  begin(ChannelType::aoslnt, Android);
  channel->Pay(order());
  ASSERT_TRUE(stepUntil([&] { return !sdkCalls.empty(); }));
  const JsonObject asked = local().request("/UserServer/servlet/luntacreate");
  EXPECT_EQ(asked.at("roleName"), "x&money=1");
  EXPECT_EQ(asked.at("money"), "99");
  EXPECT_EQ(asked.at("productDesc"), "小&大");
  EXPECT_EQ(asked.at("imei"), "imei");
  EXPECT_FALSE(log.take("money="));
}

TEST_F(EditionTest, WeChatPaymentNeedsSevenTexts) {
  constexpr const char* kOrder = R"([{{"when": {{"path": "*/WechatPayCreate"}}, "answer": {{"appid": "a",
      "partnerid": "b", "prepayid": "c", "package": "d", "noncestr": "e", "timestamp": {}, "sign": "g"}}}}])";
  begin(ChannelType::none_android, Android);
  PayParams wanted = order();
  wanted.PayType = 1;
  for (const auto& [timestamp, call] :
      {std::pair(R"("5")", "WeChatPay('a', 'b', 'c', 'd', 'e', '5', 'g')"), {"5", ""}}) {
    local().add(fmt::format(fmt::runtime(kOrder), timestamp));
    channel->Pay(wanted);
    stepAWhile();
    EXPECT_EQ(fmt::format("{}", fmt::join(takeCalls(), " ")), call);
  }
  EXPECT_TRUE(log.take("WechatPayCreate") || log.take("not a string"));
}

// The publisher's SDK logs out first. When the SDK has reported that, the game logs out, too.
TEST_F(EditionTest, PublisherLogsOutBeforeTheGame) {
  begin(ChannelType::aoslnt, Android);
  answer("LoginSuccess", "sign");
  takeCalls();
  channel->Logout(false);
  frames(60);
  EXPECT_THAT(takeCalls(), ElementsAre("SwitchAcc()"));
  EXPECT_EQ(logins, 0);
  answer("LogoutSuccess");
  frames(60);
  EXPECT_EQ(logins, 1);
}

// An order is cancelled if the player has logged out or changed the account in the meantime.
TEST_F(EditionTest, OrderIsCancelledIfTheAccountChanges) {
  begin(ChannelType::aostev, Android);
  channel->Pay(order());
  PlayerInfo::Pd().SetUserID(8);
  stepUntil([&] { return local().count("/UserServer/servlet/TevCreate") == 1; });
  stepAWhile();
  EXPECT_THAT(sdkCalls, ElementsAre());
}

}  // namespace
}  // namespace Ostra
