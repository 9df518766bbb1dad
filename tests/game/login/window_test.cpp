#include "LoginTest.h"
#include "Wav.h"
#include "app/Input.h"
#include "assets/AssetPathManager.h"
#include "assets/GameVersionManager.h"
#include "login/Panel_LoginWindowScript.h"
#include "scenes/GameSceneManager.h"
#include "tables/LanguageManager.h"

namespace Ostra {

using GameVersion::GameVersionManager;
using GameVersion::UpdateFinishState;
using testing::ElementsAre;

namespace {

constexpr const char *kChangeServer = "/UserServer/dwr/jsonp/UserBean/changeServer",
                     *kNotice = "/UserServer/dwr/jsonp/UserBean/getSysNoticeByServer";

// Tests the real login window. The other screens are doubles that only record their arguments.
class LoginWindowTest : public LoginTest {
protected:
  LoginWindowTest() {
    for (const char* id : {"Panel_Login", "Dialog_Notice", "Dialog_PrivacyAgreement"}) declare(id);
    for (const char* sound : {"COMMON", "CONFIRM", "BACK"})
      pack(lowerCase(fmt::format("gameassets/sound/sound_operate_button_{}", sound)),
          {{fmt::format("SOUND_OPERATE_BUTTON_{}.wav", sound), wav(0.1)}});
    screens["Panel_LoginWindow"] = readFile("content/GameAssets/GameUI/Panel_LoginWindow.template.json").value();
    GameConfigManager::Instance().NoHotter = GameConfigManager::Instance().CloseHotfix = true;
    // There are no notices. The player can choose any game server, although the service doesn't know the account.
    local().add(fmt::format(R"([{{"when": {{"path": "{}"}}, "answer": []}},
        {{"when": {{"path": "{}"}}, "answer": {{"reply": true}}}}])",
        kNotice, kChangeServer));
  }

  // Opens the window and closes the login form that appears.
  void open() {
    manager().Show("Panel_LoginWindow");
    ASSERT_TRUE(stepUntil([&] { return manager().IsShow("Panel_Login"); }, 0.1));
    manager().Close("Panel_Login");
    frames(5);
  }
  Panel_LoginWindowScript& window() { return *manager().Get<Panel_LoginWindowScript>("Panel_LoginWindow"); }

  std::shared_ptr<RequestServerListData> account(std::vector<ServerInfo> servers, int32_t preselected) {
    auto account = std::make_shared<RequestServerListData>();
    account->UserId = 7;
    account->ServerInfoArray = std::move(servers);
    account->ServerId = login().ServerID = preselected;
    account->userServerInfoArray = {{2, "小明"}};
    return login().rServerListData = account;
  }
  void showAccount(std::vector<ServerInfo> servers, int32_t preselected) {
    login().OnLoginServerInfo(*account(std::move(servers), preselected));
    settle();
  }

  // Returns the texts about the chosen server, and the player's role there if there is one, such as "2区 落星原 火爆
  // 小明". Returns an empty text if they are hidden.
  std::string chosen() {
    const Panel_LoginWindowScript& shown = window();
    if (!shown.BeginGameObj->activeInTree()) return "";
    std::string text = shown.BeginText_ServerID->text + " " + shown.BeginText_ServerName->text + " " +
                       shown.BeginText_ServerState->text;
    if (shown.PlayerNameObj->active()) text += " " + shown.Text_PlayerName->text;
    return text;
  }
  // Returns the texts of each row of the server list.
  std::vector<std::string> rows() {
    std::vector<std::string> found;
    for (const Ref<Object>& row : window().LastServerContent->children()) {
      if (!row->active()) continue;
      std::string text;
      for (const Ref<Text>& each : row->componentsBelow<Text>(Search::Active)) text += each->text + " ";
      text.pop_back();
      found.push_back(text);
    }
    return found;
  }
  void click(const std::string& path) {
    frames(10);  // buttons ignore a second click shortly after the first
    Finger().click(path);
    settle();
  }
};

const std::vector<ServerInfo> kServers = {
    {.Id = 1, .Name = "晨曦谷", .Hot = 10}, {.Id = 2, .Name = "落星原", .Hot = 21}, {.Id = 3, .Name = "铁壁关"}};

}  // namespace

TEST_F(LoginWindowTest, WindowShowsEachStepOfAnUpdate) {
  open();
  GameVersionManager& updates = GameVersionManager::Instance();
  const std::vector<GameVersion::AssetVersionData> none;
  const struct {
    const char* name;
    std::function<void()> raise;
    const char* tip;  // null: the tip and the progress bar are hidden
    float bar;
    const char* message;
    int logouts;
  } kCases[] = {
      {"copied", [&] { updates.OnCopyAppAssetsSize(1, 4); }, "正在解压资源，不消耗流量……", 0.125f, "", 0},
      {"unpacked", [&] { updates.OnDecompressSize(1, 2); }, "正在解压资源，不消耗流量……", 0.75f, "", 0},
      {"all unpacked", [&] { updates.OnDecompressFinish(); }, nullptr, 0, "", 0},
      {"downloaded", [&] { updates.OnUpdateAssetsSize(1572864, 3145728); }, "正在下载更新：1.50MB / 3.00MB", 0.5f, "",
          0},
      {"nothing to download", [&] { updates.OnUpdateAssetsSize(0, 0); }, "正在下载更新：0.00MB / 0.00MB", 0, "", 0},
      {"failed", [&] { updates.OnError("磁盘已满"); }, "正在下载更新：0.00MB / 0.00MB", 0, "更新失败: 磁盘已满", 1},
      {"closed", [&] { updates.OnCannotCheckAssetUpdate("稍后再来"); }, nullptr, 0, "更新: 稍后再来", 1},
      {"too old", [&] { updates.OnCoerceUpdate("https://game.example/"); }, nullptr, 0,
          "更新: 这个版本太旧了，请到应用商店下载新版。", 1},
  };
  for (const auto& [name, raise, tip, bar, text, leadsBack] : kCases) {
    SCOPED_TRACE(name);
    logouts = 0;
    raise();
    frames(3);
    EXPECT_EQ(window().Text_TiShi->object().active(), tip != nullptr);
    EXPECT_EQ(window().Slider_Loading->object().active(), tip != nullptr);
    if (tip) EXPECT_EQ(window().Text_TiShi->text, tip);
    EXPECT_FLOAT_EQ(window().Slider_Loading->value(), bar);
    EXPECT_EQ(message(), text);
    EXPECT_EQ(logouts, leadsBack);
  }
  EXPECT_TRUE(log.take("游戏需要强更"));
}

TEST_F(LoginWindowTest, ClosedWindowIgnoresUpdateEvents) {
  open();
  GameVersionManager& updates = GameVersionManager::Instance();
  updates.OnError("磁盘已满");
  updates.OnUpdateAssetsSize(1, 2);
  manager().Close("Panel_LoginWindow");
  updates.OnFinish(UpdateFinishState::AnewStart);
  frames(5);
  EXPECT_EQ(message(), "");
  EXPECT_EQ(KvLib::GameSceneManager::Instance().Status(), KvLib::LoadGameSceneStatus::None);
}

TEST_F(LoginWindowTest, ClientRestartsAfterAnUpdate) {
  open();
  GameVersionManager::Instance().OnFinish(UpdateFinishState::AnewStart);
  frames(3);
  EXPECT_EQ(KvLib::GameSceneManager::Instance().Status(), KvLib::LoadGameSceneStatus::Loading);
  EXPECT_EQ(logouts, 0);  // the account stays signed in at the publisher
}

TEST_F(LoginWindowTest, MissingServerIsReplacedByTheLastOfTheList) {
  open();
  const struct {
    std::vector<ServerInfo> servers;
    int32_t preselected;
    const char* chosen;
    int asked;  // requests to the account centre to change the server
    const char* message;
  } kCases[] = {
      {{}, 1, "  ", 0, "提示: 服务器都在维护，请稍后再来。"},
      {kServers, 1, "1区 晨曦谷 流畅", 0, ""},
      {kServers, 2, "2区 落星原 火爆 小明", 0, ""},
      {kServers, 9, "3区 铁壁关 流畅", 1, ""},
  };
  for (const auto& [servers, preselected, text, asked, alert] : kCases) {
    SCOPED_TRACE(preselected);
    const int before = local().count(kChangeServer);
    showAccount(servers, preselected);
    EXPECT_EQ(chosen(), text);
    EXPECT_EQ(local().count(kChangeServer) - before, asked);
    EXPECT_EQ(message(), alert);
  }
  EXPECT_EQ(login().ServerID, 3);
}

TEST_F(LoginWindowTest, ServerListShowsTheStateOfEachServer) {
  open();
  std::vector<ServerInfo> servers;
  for (const int32_t hot : {0, 1, 11, 15, 21, 25, 31}) servers.push_back({.Id = hot + 1, .Name = "城", .Hot = hot});
  showAccount(servers, 1);
  click("BeginGameObj/Server");
  EXPECT_EQ(chosen(), "");
  EXPECT_THAT(rows(),
      ElementsAre("城 流畅", "城 我的城 小明 火爆", "城 荐 火爆", "城 荐 流畅", "城 新 火爆", "城 新 流畅", "城 流畅"));
  click("Tabs/WithRole");
  EXPECT_THAT(rows(), ElementsAre("城 我的城 小明 火爆"));
  click("Tabs/All");
  EXPECT_EQ(rows().size(), servers.size());
  EXPECT_EQ(window().LastServerContent->childCount(), servers.size());  // the rows are reused
  click("ServerListObj/Button_Close");
  EXPECT_EQ(chosen(), "1区 城 流畅");
}

TEST_F(LoginWindowTest, ServerIsChosenAfterTheAccountCentreConfirms) {
  open();
  showAccount(kServers, 1);
  click("BeginGameObj/Server");

  answerOnce(kChangeServer, R"("answer": {"reply": "later"})");
  click("LastServerContent/2,7");
  EXPECT_EQ(login().ServerID, 1);
  EXPECT_EQ(chosen(), "");

  answerOnce(kChangeServer, R"("but": {"status": 500})");
  click("LastServerContent/2,7");
  EXPECT_EQ(message(), "网络异常: 登录服务器没有回应。请检查网络，再试一次。");
  EXPECT_EQ(logouts, 1);
  EXPECT_TRUE(log.take("500"));

  click("LastServerContent/2,7");
  EXPECT_EQ(login().ServerID, 2);
  EXPECT_EQ(chosen(), "2区 落星原 火爆 小明");
  EXPECT_EQ(local().request(kChangeServer).at("param1"), "2");

  click("BeginGameObj/Server");
  showAccount(kServers, 1);  // the player logs in again meanwhile
  EXPECT_FALSE(window().ServerListObj->active());
  EXPECT_EQ(chosen(), "1区 晨曦谷 流畅");
}

TEST_F(LoginWindowTest, GameStartsOnlyAfterTheAgreementIsAccepted) {
  open();
  showAccount(kServers, 1);
  int begun = 0;
  PlayerInfo::Instance().OnLoginServerInfo += [&] { ++begun; };
  const auto press = [this](Key key) {
    service<Input>().pressed = {key};
    frames();
    service<Input>().pressed = {};
    frames(3);
  };

  click("Button_BeginGame");
  press(Key::Return);
  EXPECT_EQ(begun, 0);
  EXPECT_TRUE(manager().IsShow("Panel_DriftMessage"));
  manager().Close("Panel_DriftMessage");
  click("Toggle_PrivacyAgreement");

  manager().Show("Panel_Login");  // the Enter key must not press a covered button
  frames(10);
  press(Key::Return);
  EXPECT_EQ(begun, 0);
  manager().Close("Panel_Login");
  frames(10);
  press(Key::KeypadEnter);
  EXPECT_EQ(begun, 1);
  manager().Close("Panel_Prelude");
  click("Button_BeginGame");
  EXPECT_EQ(begun, 2);
}

TEST_F(LoginWindowTest, NoticesOpenAutomaticallyOrByTheButton) {
  open();
  const auto isShown = [this](const char* id) {
    frames(10);
    const bool shown = manager().IsShow(id);
    manager().Close(id);
    frames(10);
    return shown;
  };
  showAccount(kServers, 1);
  EXPECT_FALSE(isShown("Dialog_Notice"));
  EXPECT_FALSE(isShown("Panel_DriftMessage"));
  click("Button_Notice");
  EXPECT_TRUE(isShown("Panel_DriftMessage"));
  answerOnce(kNotice, R"("answer": [{"title": "开服", "contents": "今晚八点"}])");
  click("Button_Notice");
  EXPECT_TRUE(isShown("Dialog_Notice"));
}

// While an app store reviews the build, the game starts right after the login. The player needn't choose a server or
// accept the agreement.
TEST_F(LoginWindowTest, GameStartsAutomaticallyDuringAnAppStoreReview) {
  *GameConfigManager::IsReviewStatus = true;
  open();
  int begun = 0;
  PlayerInfo::Instance().OnLoginServerInfo += [&] { ++begun; };
  showAccount(kServers, 1);
  EXPECT_EQ(begun, 1);
  showAccount(kServers, 9);  // a server that no longer exists
  EXPECT_EQ(begun, 2);
  EXPECT_EQ(login().ServerID, 3);
  EXPECT_EQ(message(), "");
  EXPECT_EQ(chosen(), "");
}

TEST_F(LoginWindowTest, ReopenedWindowWorksLikeTheFirst) {
  open();
  showAccount(kServers, 2);
  manager().Close("Panel_LoginWindow");
  frames(5);
  open();
  EXPECT_EQ(chosen(), "");
  showAccount(kServers, 1);
  EXPECT_EQ(chosen(), "1区 晨曦谷 流畅");
}

TEST_F(LoginWindowTest, PrologueTextAppearsAndFades) {
  open();
  std::vector<std::string> told;
  const auto tell = [&](const char* what) { return Callback<>([&told, what] { told.push_back(what); }); };
  window().PrologueAnimation(tell("page"));
  window().ShowText(tell("text"));
  frames(15);
  EXPECT_THAT(told, ElementsAre("page"));
  const std::string begun = window().Text_Prologue->text, all = LanguageManager::GetLanguageText("info_xuzhang_loda_5");
  EXPECT_TRUE(!begun.empty() && begun.size() < all.size() && all.starts_with(begun));
  frames(40);
  EXPECT_EQ(window().Text_Prologue->text, all);
  window().PrologueTextMoveAnimation(tell("away"));
  window().FadeGraphic();
  frames(40);
  EXPECT_THAT(told, ElementsAre("page", "text", "away"));
  EXPECT_EQ(window().Text_Prologue->color.a, 0);
}

TEST_F(LoginWindowTest, RepairDeletesDownloadedFiles) {
  replaceFile(dataFolder() / "gameassets/gameui/broken", "?");
  open();
  click("Button_Repair");
  EXPECT_TRUE(std::filesystem::exists(dataFolder() / "gameassets"));
  frames(3);
  const auto question = manager().Get<TestScreen>("Dialog_MessageUI")->args.at(0);
  question.as<std::shared_ptr<HotScript::UI::Param::Dialog_MessageUIParam>>()->OnClickConfirm(true);
  EXPECT_FALSE(std::filesystem::exists(dataFolder() / "gameassets"));
  EXPECT_EQ(logouts, 1);
}

}  // namespace Ostra
