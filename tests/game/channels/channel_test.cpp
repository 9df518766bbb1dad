#include "channels/Channel.h"
#include "Wav.h"
#include "account/PlayerInfo.h"
#include "app/Input.h"
#include "app/OperatingSystem.h"
#include "boot/GameLoop.h"
#include "canvas/Text.h"
#include "channels/DeviceSDKs.h"
#include "channels/GameAnalytics.h"
#include "core/GameConfigManager.h"
#include "core/Hooks.h"
#include "module/ModuleTest.h"
#include "scenes/GameScenes.h"
#include "scenes/SceneHooks.h"
#include "tables/ContentTables.h"

namespace Ostra {

using testing::ElementsAre;

namespace {

class EditionResourceTest : public WorldTest {};

class AnalyticsDouble : public GameAnalytics {
public:
  explicit AnalyticsDouble(std::vector<std::string>& told) : told_(told) {}
  void start(const std::string& appId, const std::string& channelId) override { tell("start", appId, channelId); }
  void setAccount(const std::string& id) override { tell("account", id); }
  void setGameServer(const std::string& server) override { tell("server", server); }
  void setLevel(int32_t level) override { tell("level", level); }
  void rewardCurrency(double amount, const std::string& reason) override { tell("reward", amount, reason); }
  void purchaseItem(const std::string& item, int32_t number, double price) override {
    tell("purchase", item, number, price);
  }
  void customEvent(const std::string& label, const ValueMap& details) override { tell(label, details.size()); }
  void chargeRequest(const Charge& charge) override { tell("order", charge.order, charge.price, charge.payment); }
  void chargeSuccess(const std::string& payment) override { tell("paid", payment); }

private:
  template <class... A>
  void tell(const A&... what) {
    std::string line;
    ((line += fmt::format("{} ", what)), ...);
    line.pop_back();
    told_.push_back(line);
  }
  std::vector<std::string>& told_;
};

class ChannelTest : public ModuleTest {
protected:
  ChannelTest() {
    sceneHooks().firstScene = [this] {
      ++logins;
      return std::make_shared<PlainEngineScene>("Showroom");
    };
  }

  void start(PlatformKind kind) {
    service<Platform>().kind = kind;
    GameLoop::Instance().Init();
  }

  int logins = 0;
};

}  // namespace

TEST_F(EditionResourceTest, EditionIsReadFromItsFileAndMistakesAreLogged) {
  const struct {
    const char* text;
    const char* type;  // null: there is no channel
    const char* error;
  } kCases[] = {
      {nullptr, nullptr, "SDK配置未初始化"},
      {"", nullptr, "当前没有选择渠道"},
      {"none_android", "none_android", nullptr},
      {"none_ios\r\n", "none_ios", nullptr},
      {"1", "none_ios", nullptr},
      {"12", nullptr, "未实现当前渠道：12"},
      {"None_Android", nullptr, "there is no 'None_Android'"},
  };
  for (const auto& [text, type, error] : kCases) {
    SCOPED_TRACE(text ? text : "no file");
    if (text) replaceFile(dataFolder() / "SDKConfig.txt", text);
    restart();
    service<Resources>().add(std::make_unique<FolderSource>(dataFolder()));
    Channel* const channel = Channel::Instance();
    EXPECT_EQ(channel != nullptr, type != nullptr);
    EXPECT_EQ(channel, Channel::Instance());
    if (channel && type) EXPECT_EQ(channel->GetChannelType(), type);
    if (error) EXPECT_TRUE(log.take(error));
    log.clear();
  }
}

TEST_F(ChannelTest, AnalyticsReceiveThePlayersEventsOnAndroid) {
  std::vector<std::string> told;
  deviceSDKs().gameAnalytics = [&] { return std::make_shared<AnalyticsDouble>(told); };
  GameConfigManager::Instance().AnalyticsAppId = "A1";
  start(PlatformKind::Android);

  GameData::PlayerData& player = PlayerInfo::Pd();
  player.SetUserID(7);
  player.CurServerInfo({.Name = "晨曦谷"});
  player.SetLevel(3);
  player.OnLevelup();
  player.OnGemReceived("mail", 2.5);
  player.OnGemConsume("shop", 1, 10);
  player.OnCustomizeEvent("战斗记录", ValueMap{{"stage", "1"}});
  EXPECT_THAT(told, ElementsAre("start A1 12210A4E0010020100", "account -1", "account 7", "server 晨曦谷", "level 3",
                        "reward 2.5 mail", "purchase shop 1 10", "战斗记录 1"));
}

TEST_F(ChannelTest, AnalyticsAreOffOnADesktop) {
  deviceSDKs().gameAnalytics = []() -> std::shared_ptr<GameAnalytics> {
    throw Error("Analytics must not start on a desktop");
  };
  GameConfigManager::Instance().AnalyticsAppId = "A1";
  start(PlatformKind::Desktop);
  PlayerInfo::Pd().SetUserID(7);
}

TEST_F(ChannelTest, LoginOpensTheScreenOfTheScriptModule) {
  start(PlatformKind::Desktop);
  declare("Panel_Login");
  const auto arguments = [this] { return manager().Get<TestScreen>("Panel_Login")->args; };
  const LoginBackgrounds backgrounds{makeObject("own"), makeObject("publisher's")};
  Channel& channel = *Channel::Instance();
  channel.InitLoginBackage(backgrounds);
  EXPECT_TRUE(backgrounds.denglu->active());
  EXPECT_FALSE(backgrounds.denglu1->active());

  channel.Login();
  EXPECT_THAT(arguments(), ElementsAre());
  manager().Close("Panel_Login");
  frames(5);
  channel.ChangeAccount();
  EXPECT_THAT(arguments(), ElementsAre(Value(true)));
}

TEST_F(ChannelTest, BackKeyAnswersDialogsAndAsksWhetherToQuit) {
  loadTables();
  ASSERT_TRUE(loadContent());
  pack("gameassets/sound/sound_operate_button_common", {{"SOUND_OPERATE_BUTTON_COMMON.wav", wav(0.1)}});
  start(PlatformKind::Desktop);
  const auto press = [this](Key key) {
    for (int frame = 0; frame < 3; ++frame) {  // sends the key three times, like a key that is held down
      service<Input>().held = {key};
      service<Input>().pressed = {key};
      frames(1);
    }
    service<Input>().held = {};
    service<Input>().pressed = {};
    frames(10, 0.1);
  };
  const auto asked = [] {
    const Ref<Object> box = findObject("Dialog_MessageUI");
    return box ? box->child("Box/View/Text_Context")->component<Text>()->text : "";
  };

  int heard = 0;
  manager().Alert("", "连接已断开。", [&] { ++heard; });
  frames(10);
  press(Key::Escape);
  EXPECT_EQ(heard, 1);  // the dialog has only one button, so the back key confirms it
  EXPECT_EQ(asked(), "");
  press(Key::Escape);
  EXPECT_EQ(asked(), "要离开游戏吗？");
  press(Key::Escape);
  EXPECT_EQ(asked(), "");
  EXPECT_FALSE(service<OperatingSystem>().quitting);
  press(Key::Escape);
  press(Key::Return);
  EXPECT_TRUE(service<OperatingSystem>().quitting);
}

TEST_F(ChannelTest, BackKeyQuitsBeforeDialogsAreLoaded) {
  GameLoop::Instance().Init();
  hooks().quitChannel();
  EXPECT_TRUE(service<OperatingSystem>().quitting);
}

TEST_F(ChannelTest, ScriptsCanUseTheChannel) {
  start(PlatformKind::Desktop);
  ASSERT_TRUE(load(R"(
for _, name in ipairs{"HotScriptUI.HotScriptUICtrlManager", "ServerMessage.ServerMessageManager", "HotScriptUI.HotScriptUIManager"} do
  local made = class("HotScript." .. name) made.Instance = made()
end
local naming = class "HotScript.GameModule.SetName.UI.Panel_SetNameCtrl"
naming.Instance = naming()
function naming:SetLoginBack(leadsBack) self.leadsBack = leadsBack end
function naming.Open()
  native.Channel.InitSetNameBackage()
  native.Channel.CDKeyRecord("key")
  native.Channel.Personal()
  return native.Channel.GetChannelID() .. tostring(naming.Instance.leadsBack)
end
)"));
  const Value told = HotScriptManager::Instance().appdomain()->invoke(
      "HotScript.GameModule.SetName.UI.Panel_SetNameCtrl", "Open", {}, {});
  EXPECT_EQ(told, Value("12210A4E0010020100true"));
}

TEST_F(ChannelTest, OutdatedClientLogsOutAndOpensTheDownloadPage) {
  std::vector<std::string> opened;
  service<OperatingSystem>().browser = [&](const std::string& address) {
    opened.push_back(address);
    return true;
  };
  start(PlatformKind::Android);
  session().setLogin(true);
  Channel::Instance()->GameCoerceUpdate("https://game.example/new");
  EXPECT_THAT(opened, ElementsAre("https://game.example/new"));
  EXPECT_FALSE(session().isLogin());
  frames(60);
  EXPECT_EQ(logins, 1);

  Channel::Instance()->GameCoerceUpdate("file:///etc/hostname");
  EXPECT_EQ(opened.size(), 1u);
  EXPECT_TRUE(log.take("it isn't a web address"));

  service<Platform>().kind = PlatformKind::Desktop;
  Channel::Instance()->GameCoerceUpdate("https://game.example/new");
  EXPECT_EQ(opened.size(), 1u);
  EXPECT_TRUE(log.take("游戏需要强更！！！"));
}

}  // namespace Ostra
