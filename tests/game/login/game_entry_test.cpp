#include "../PlayerTest.h"
#include "Finger.h"
#include "account/CommonMessageHandle.h"
#include "account/GameHelper.h"
#include "account/PlayerInfo.h"
#include "app/Platform.h"
#include "buildings/MapRawData.h"
#include "camera/CameraMove.h"
#include "core/GameConfigManager.h"
#include "heroes/PlayerHeroData.h"
#include "login/Panel_LoginWindowScript.h"
#include "town/BuildingBuildCtrl.h"
#include "town/BuildingObjects.h"
#include "ui/UIManager.h"
#include "viewmodels/FeatViewModel.h"
#include "world/Files.h"

namespace Ostra {
namespace {

using GameEntryTest = PlayerTest;

TEST_F(GameEntryTest, NewPlayerRegistersAndLogsInAgain) {
  local().add(R"({"when": {"path": "*/updateNickNameById"}, "answer": {"reply": "-1"}, "times": 1})");
  start();
  tap("快速注册");
  waitFor("player1001");
  const std::string account = read("Panel_Login/Input_Name"), password = read("Panel_Login/Input_Password");
  tap("进入游戏");
  EXPECT_THAT(message(), testing::StartsWith("告城主书"));
  tap("确定");

  tap("换服 ›");
  tap("落星原");
  tap("我已阅读并同意");
  tap("开始游戏");
  tap("跳过");
  tap("确定");
  enter("Panel_SetName/Input_Name", "小明");
  tap("Panel_SetName/Button_OK");
  waitFor("这个名字用不了：可能有人用了，或含有不能用的字。");
  enter("Panel_SetName/Input_Name", "阿青");
  tap("Panel_SetName/Button_OK");
  EXPECT_EQ(read(kLord), "阿青");

  GameHelper::LogoutAndReloadLoginScene();
  enter("Panel_Login/Input_Name", account);
  enter("Panel_Login/Input_Password", password);
  tap("进入游戏");
  tap("确定");
  EXPECT_EQ(read("Panel_LoginWindow/Text_PlayerName"), "阿青");
  tap("换服 ›");
  const Ref<Object> mark = findObject("Text_MyCity");
  ASSERT_TRUE(mark && mark->activeInTree()) << "the list must say where the player has a city";
  EXPECT_EQ(mark->parent()->child("Text_ServerName")->component<Text>()->text, "落星原");
  tap("落星原");
  tap("开始游戏");  // the agreement was accepted before
  EXPECT_EQ(read(kLord), "阿青");
}

TEST_F(GameEntryTest, AccountIsRememberedOnTheDevice) {
  haveRole();
  start();
  enter("Panel_Login/Input_Name", "ann");
  enter("Panel_Login/Input_Password", "open sesame");
  tap("进入游戏");
  waitUntil([this] { return isInReach("Button_BeginGame"); }, "the button that starts the game");
  start();
  tap("快速注册");
  const std::string question = message();
  EXPECT_THAT(question, testing::AllOf(testing::HasSubstr("“ann”"), testing::HasSubstr("换成新账号")));
  EXPECT_THAT(question, testing::Not(testing::HasSubstr("open sesame")));
  tap("取消");
  tap("进入游戏");
  waitUntil([this] { return isInReach("Button_BeginGame"); }, "the button that starts the game");

  namespace fs = std::filesystem;
  const fs::path data = dataFolder() / "player";
  for (const auto& entry : fs::recursive_directory_iterator(data))
    if (entry.is_regular_file())
      EXPECT_EQ(readFile(entry.path())->find("open sesame"), std::string::npos) << entry.path();
  EXPECT_EQ(fs::status(data / "Account").permissions(), fs::perms::owner_all);
}

TEST_F(GameEntryTest, RegisteringAgainShowsTheFirstAccount) {
  start();
  tap("快速注册");
  waitFor("player1001");
  const std::string password = read("Panel_Login/Input_Password");
  for (int login = 0; login < 2; ++login) {
    tap("进入游戏");
    waitFor("Panel_LoginWindow/BeginGameObj");
    start();
    tap("快速注册");
    EXPECT_THAT(message(), testing::HasSubstr("账号 player1001　密码 " + password));
    tap("取消");
  }
}

// The device remembers a single account. The player may not have written down a password that the game created.
TEST_F(GameEntryTest, OtherAccountReplacesTheRememberedOneOnlyAfterAQuestion) {
  start();
  tap("快速注册");
  waitFor("player1001");
  const std::string account = "账号 player1001　密码 " + read("Panel_Login/Input_Password");
  const auto logInAsBob = [&] {
    enter("Panel_Login/Input_Name", "bob");
    enter("Panel_Login/Input_Password", "pw");
    tap("进入游戏");
    EXPECT_THAT(message(), testing::AllOf(testing::HasSubstr(account), testing::HasSubstr("换成账号“bob”")));
  };
  start();  // the game was closed before the first login
  logInAsBob();
  tap("取消");
  EXPECT_TRUE(local().remembered("passwords.bob").is_null());

  local().add(R"({"when": {"path": "*/regUserNewJSON"}, "answer": {"errorMsg": "稍后再试"}, "times": 1})");
  logInAsBob();
  tap("确定");
  EXPECT_EQ(message(), "提示: 登录失败：稍后再试 [确定]");
  tap("确定");
  waitFor("bob");
  tap("快速注册");
  EXPECT_THAT(message(), testing::HasSubstr(account));
  tap("取消");

  logInAsBob();
  tap("确定");
  waitFor("Panel_LoginWindow/BeginGameObj");
  start();
  EXPECT_EQ(read("Panel_Login/Input_Name"), "bob");
}

TEST_F(GameEntryTest, WrongPasswordClearsOnlyThePassword) {
  haveRole();
  local().add(
      R"([{"when": {"path": "*/regUserNewJSON"}, "answer": {"errorMsg": "账号或密码不对，请重新输入。"}, "times": 1}])");
  start();
  enter("Panel_Login/Input_Name", "ann");
  enter("Panel_Login/Input_Password", "wp");
  press(Key::Return);
  EXPECT_EQ(message(), "提示: 登录失败：账号或密码不对，请重新输入。 [确定]");
  tap("确定");
  waitUntil([this] { return read("Panel_Login/Input_Password").empty(); }, "a new login");
  EXPECT_EQ(read("Panel_Login/Input_Name"), "ann");
  enter("Panel_Login/Input_Password", "pw");
  press(Key::Return);
  waitUntil([this] { return isInReach("Button_BeginGame"); }, "the button that starts the game");
}

TEST_F(GameEntryTest, LoginCanBeRetriedWithoutANetwork) {
  haveRole();
  start();
  waitFor("Panel_Login");
  service<Platform>().network = NetworkKind::None;
  EXPECT_EQ(goOn(), "网络异常: 没有网络。请连上网络，再试一次。 [确定]");
  service<Platform>().network = NetworkKind::Local;
  tap("确定");
  EXPECT_EQ(goOn(), kInTheGame);
}

TEST_F(GameEntryTest, RefusedVerificationLeadsBackToTheLogin) {
  haveRole();
  start();
  waitFor("Panel_Login");
  const std::string right = std::exchange(GameConfigManager::Instance().Verification, "wrong");
  EXPECT_THAT(goOn(), testing::EndsWith("[确定]"));
  GameConfigManager::Instance().Verification = right;
  tap("确定");
  EXPECT_EQ(goOn(), kInTheGame);
  // The client logs either the closed connection or the time-out of the login.
  EXPECT_TRUE(log.take("SocketError") || log.take("返回超时"));
}

TEST_F(GameEntryTest, CancelledLoginShowsNoTimeOut) {
  haveRole();
  local().add(R"({"when": {"message": "1"}, "but": {"silent": true}, "times": 1})");
  start();
  enter("Panel_Login/Input_Name", "ann");
  enter("Panel_Login/Input_Password", "pw");
  tap("进入游戏");
  tap("开始游戏");
  waitUntil([&] { return local().count("1") == 1; }, "the login to the game server");
  GameHelper::LogoutAndReloadLoginScene();
  waitFor("Panel_Login");
  frames(25, 1);  // waits longer than the time-out of the cancelled login
  EXPECT_FALSE(sees("Dialog_MessageUI"));
  EXPECT_EQ(goOn(), kInTheGame);
}

// After a logout, clouds slowly cover the city. Until then the player can still tap there.
TEST_F(GameEntryTest, RequestAfterALogoutFailsSilently) {
  enterCity();
  GameHelper::LogoutAndReloadLoginScene();
  CommonMessageHandle::Instance().SendOnC2S_Return_Home();
  waitFor("Panel_Login");
  frames(30, 0.1);
  EXPECT_FALSE(sees("Dialog_MessageUI"));
  EXPECT_TRUE(log.take("SocketError:NotConnected"));
}

// The game has closed the dialog, but the dialog is still visible for a moment.
TEST_F(GameEntryTest, ClosingDialogIgnoresTaps) {
  start();
  waitFor("Panel_Login");
  int answers = 0;
  KvLib::UIManager::Instance().Confirm("", "?", [&](bool) { ++answers; });
  message();
  KvLib::UIManager::Instance().Close("Dialog_MessageUI");
  Finger().click("Dialog_MessageUI/Box/Buttons/Button_OK");
  EXPECT_EQ(answers, 0);
}

TEST_F(GameEntryTest, LastServerOfTheListReplacesAMissingServer) {
  haveRole(8);
  local().add(R"({"when": {"path": "*/regUserNewJSON"}, "with": {"serverId": "99"}})");
  start();
  EXPECT_EQ(goOn(), kInTheGame);
  EXPECT_EQ(PlayerInfo::Pd().CurServerInfo()->Name, "望月台");
}

// The first minutes of a new player: collects the gold of the mine, upgrades the town hall and builds a second mine.
// All of it must be there after the next login.
TEST_F(GameEntryTest, CityProgressRemainsAfterALogin) {
  const auto gold = [this] { return read("Panel_PlayerMainView/Cost_Gold/Text_Count"); };
  enterCity();
  tapBuilding("GoldMine");
  tap("收取");
  waitUntil([&] { return gold() == "7800"; }, "the gold of the mine");
  tapBuilding("GoldMine");
  tap("加速");
  tapFirst("Dialog_ChooseItem/Box/List_Items", "Button_Use");
  waitUntil([&] { return read("Panel_PlayerMainView/Cost_Gem/Text_Count") == "40"; }, "the price of a speed-up");

  tapBuilding("TownHall");
  tap("升级");
  tap("Dialog_BuildingUpgrade/Button_OK");
  waitUntil([&] { return gold() == "4100"; }, "the price of a town hall");
  EXPECT_TRUE(buildingOf("TownHall")->BuildCtrl->IsLoopAnimationPlay());
  tap("免费完成");
  waitUntil([&] { return levelOf("TownHall") == 2; }, "a town hall of level 2");

  tap("Panel_PlayerMainView/Button_Build");
  tapFirst("Panel_Shop/Box/List_Offers", "Button_Take");
  confirmPlacement();
  waitUntil([&] { return gold() == "3700"; }, "the price of a mine");

  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_EQ(levelOf("TownHall"), 2);
  EXPECT_EQ(PlayerInfo::Instance().MapRawData()->GetBuildingDatasByBuildCodeName("GoldMine").size(), 2u);
  EXPECT_TRUE(buildingOf("GoldMine")->data->GetBuffDataByType("Gold_speedup"));
}

TEST_F(GameEntryTest, RedDotIsShownUntilAllRankRewardsAreTaken) {
  const auto hasDot = [] { return findObject("Button_Feat")->child("RedHintView/PointHintObj")->activeInTree(); };
  // Without heroes in the lineup, the player can't get the next rank yet.
  enterCity(R"({"level": 5, "exp": 1200, "attackLineup": {"lineupHeros": [], "spells": []}})");
  waitUntil(hasDot, "the dot for the rank's gifts");
  tap("Panel_PlayerMainView/Button_Feat");
  tap("Panel_Feat/Gain_1/Button_Gain");  // one of the gifts of the current rank
  EXPECT_THAT(message(), testing::HasSubstr("领取钻石×10吗？只能选一份。"));
  tap("取消");
  EXPECT_TRUE(hasDot());
  tap("Panel_Feat/Gain_1/Button_Gain");
  tap("确定");
  close("Panel_GetItem");
  tap("政务");
  tap("Panel_Feat/Button_Answer");
  close("Panel_GetItem");
  for (const char* const talent : {"ResProduce", "UnitHP", "UnitAttack"}) FeatViewModel::learn(talent);
  waitUntil([&] { return !hasDot(); }, "the dot to disappear");
  PlayerInfo::Pd().AddFeatLevel(1);
  step(10);
  EXPECT_TRUE(hasDot());  // the next rank has gifts, too
}

TEST_F(GameEntryTest, GemsReplaceMissingGold) {
  enterCity();
  tapBuilding("TownHall");
  tap("升级");
  ASSERT_EQ(read("Dialog_BuildingUpgrade/Text_Missing"), "资源不足");
  tap("Dialog_BuildingUpgrade/Pay_Missing/Button_BuyRes");
  tap("Dialog_MessageUI/Button_OK");
  waitUntil([&] { return read("Dialog_BuildingUpgrade/Text_Missing").empty(); }, "the upgrade to be affordable");
  EXPECT_EQ(read("Panel_PlayerMainView/Cost_Gem/Text_Count"), "46");
  tap("Dialog_BuildingUpgrade/Button_OK");
  waitUntil([&] { return read("Panel_PlayerMainView/Cost_Gold/Text_Count") == "0"; }, "the price of a town hall");
}

// Recruits a hero and looks at it. The hero must be there after the next login. The player's level limits the levels of
// heroes.
TEST_F(GameEntryTest, RecruitedHeroRemainsAfterALogin) {
  enterCity();
  recruit();
  EXPECT_EQ(GameData::PlayerHeroData::Instance().Length(), 2);

  tap("Panel_PlayerMainView/Button_Heroes");
  tap("Dialog_HeroListUI/Button_Card");
  tap("Dialog_HeroDetailInfoUI/Button_Level");
  EXPECT_EQ(read("Dialog_HeroLevelupInfo/Text_Missing"), "需要城主2级");
  close("Dialog_HeroLevelupInfo");
  close("Dialog_HeroDetailInfoUI");
  close("Dialog_HeroListUI");

  leave();
  ASSERT_EQ(goOn(), kInTheGame);
  EXPECT_EQ(GameData::PlayerHeroData::Instance().Length(), 2);
}

// Construction can begin, end or be cancelled at any moment. Afterwards, no part of the scaffolding may remain.
TEST_F(GameEntryTest, ScaffoldingIsRemovedCompletely) {
  enterCity();
  const Ref<BuildingInfo> mine = buildingOf("GoldMine");
  BuildingBuildCtrl& work = *mine->BuildCtrl;
  const auto parts = [&] { return work.object().childCount(); };
  const size_t before = parts();

  work.PlayerLoopBuildAnimation();
  work.PlayerLoopBuildAnimation();
  EXPECT_EQ(parts(), before + 1);
  frames(25, 0.1);  // waits until the scaffolding is built
  EXPECT_TRUE(work.IsLoopAnimationPlay());
  EXPECT_EQ(parts(), before + 1);
  work.EndLoopBuild();
  EXPECT_TRUE(work.IsAnimationPlay());
  EXPECT_FALSE(mine->IsBuilding());
  frames(20, 0.1);
  EXPECT_FALSE(work.IsAnimationPlay() || work.IsLoopAnimationPlay());
  EXPECT_EQ(parts(), before);
  EXPECT_EQ(mine->Build->transform.localScale(), vec3(1));

  work.PlayerLoopBuildAnimation();
  work.StopLoopBuildAnimation();
  EXPECT_FALSE(work.IsAnimationPlay());
  frames(30, 0.1);
  EXPECT_EQ(parts(), before);

  bool isGone = false;
  work.OnRemoveAnimationEnd = [&] { isGone = true; };
  work.PlayerScaleAnimationReverse();
  frames(5, 0.1);
  EXPECT_FALSE(isGone);
  frames(5, 0.1);
  EXPECT_TRUE(isGone);
  EXPECT_EQ(mine->Build->transform.localScale(), vec3(0));
}

// A fault that happens once during the login. The client must report it, and the next login must work.
struct LoginFault {
  const char* name;
  std::string rows;  // JSON list of the service's answers that cause the fault; each is used once
  std::vector<const char*> messages;
  std::vector<const char*> logged = {};  // expected log lines; any other fault fails the test
};

void PrintTo(const LoginFault& mishap, std::ostream* out) { *out << mishap.name; }

class LoginFaultTest : public GameEntryTest, public testing::WithParamInterface<LoginFault> {};

TEST_P(LoginFaultTest, FaultIsReportedAndTheNextLoginWorks) {
  haveRole();
  if (std::string_view(GetParam().rows).find(R"("silent")") != std::string_view::npos) longestFrameOfWaiting = 10;
  Json rows = parseJson(GetParam().rows, "rows");
  for (Json& row : rows.as_array()) row.as_object()["times"] = 1;
  local().add(writeJson(rows));
  start();
  for (const char* expected : GetParam().messages) {
    EXPECT_EQ(goOn(), expected);
    tap("Button_OK");
  }
  EXPECT_EQ(goOn(), kInTheGame);
  for (const char* line : GetParam().logged) EXPECT_TRUE(log.take(line)) << line;
}

// Returns the service's answers for an update of one file. `file` describes the answer to the download, such as
// `"answer": "hello"`.
std::string update(const std::string& path, const std::string& file) {
  return fmt::format(R"([
      {{"when": {{"path": "*/checkAllVersion"}}, "with": {{"versCode.HotterVersion": 99}}}},
      {{"when": {{"path": "/files/VersionManifest.txt"}}, "answer": {{"FilesData":
          [{{"FilePath": "{0}", "FileSize": 5, "FileMD5": "5d41402abc4b2a76b9719d911017c592"}}]}}}},
      {{"when": {{"path": "/files/{0}"}}, {1}}}])",
      path, file);
}

constexpr const char *kFile = "gameassets/jsondata/new",
                     *kOffer = "更新: 有新内容，共0.00MB。点“确定”开始下载。 [确定]",
                     *kNotLoaded = "更新失败: 下载更新失败，请检查网络和存储空间。 [确定]",
                     *kDisconnected = "连接断开: 和服务器断开了。您的城没有丢，检查网络后重新登录。 [确定]",
                     *kNoAnswer = "提示: 服务器迟迟没有回应。请检查网络，然后重新登录。 [确定]";

const LoginFault kLoginFaults[] = {
    {"NoCheckForUpdates", R"([{"when": {"path": "*/checkAllVersion"}, "but": {"status": 500}}])",
        {"更新失败: 检查更新失败，请检查网络后重试。 [确定]"}, {"请求错误", "httpMessage Error"}},
    {"ForcedVersion", R"([{"when": {"path": "*/checkAllVersion"}, "with": {"cVersionCheckVO.result": 2}}])",
        {"更新: 这个版本太旧了，请到应用商店下载新版。 [确定]"}, {"游戏需要强更！！！"}},
    {"NoUpdatesToday",
        R"([{"when": {"path": "*/checkAllVersion"},
             "with": {"cVersionCheckVO.result": 5, "cVersionCheckVO.message": "明天再来"}}])",
        {"更新: 明天再来 [确定]"}},
    {"UnknownAnswerToTheVersion", R"([{"when": {"path": "*/checkAllVersion"}, "with": {"cVersionCheckVO.result": 9}}])",
        {"更新失败: 检查更新失败（9），请稍后再试。 [确定]"}, {"未处理的服务器返回 9"}},
    {"MissingFile", update(kFile, R"("but": {"status": 404}, "answer": "")"), {kOffer, kNotLoaded},
        {"请求错误", "下载资源失败"}},
    {"WrongChecksum", update(kFile, R"("answer": "hallo")"), {kOffer, kNotLoaded}, {"下载资源失败"}},
    {"CutFile", update(kFile, R"("answer": "hello", "but": {"cut": 40})"), {kOffer, kNotLoaded},
        {"请求错误", "下载资源失败"}},
    {"HostilePath", update("../../evil", R"("answer": "hello")"), {kOffer, kNotLoaded}, {"下载资源失败"}},

    {"RefusedLogin",
        R"([{"when": {"path": "*/regUserNewJSON"}, "answer": {"errorMsg": "账号或密码不对，请重新输入。"}}])",
        {"提示: 登录失败：账号或密码不对，请重新输入。 [确定]"}},
    {"FailedLogin", R"([{"when": {"path": "*/regUserNewJSON"}, "answer": {"error": {"message": "稍后再试"}}}])",
        {"提示: 稍后再试 [确定]"}},
    {"SilentAccountCentre", R"([{"when": {"path": "*/regUserNewJSON"}, "but": {"silent": true}}])",
        {"网络异常: 没有网络。请连上网络，再试一次。 [确定]"}, {"Timeout"}},
    {"Maintenance", R"([{"when": {"path": "*/regUserNewJSON"}, "with": {"systemStatus": 3}}])",
        {"Tips: The server is maintaining [确定]"}},
    {"MaintenanceWithNotices",
        R"([{"when": {"path": "*/regUserNewJSON"}, "with": {"systemStatus": 3}},
            {"when": {"path": "*/getSysMaintenanceNotice"}, "answer":
                [{"title": "一", "contents": "1"}, {"title": "二", "contents": "2"}, {"title": "三", "contents": "3"}]}])",
        {"三: 3 [确定]"}},
    {"NoServers", R"([{"when": {"path": "*/regUserNewJSON"}, "with": {"servers": []}}])",
        {"提示: 服务器都在维护，请稍后再来。 [确定]"}},

    {"NoAddress", R"([{"when": {"path": "*/XqUserCenterDwr/login"}, "answer": {"port": 9000}}])",
        {R"(提示: 进入游戏失败，请稍后再试。服务器返回：{"port":9000} [确定])"}},
    {"NoAnswerForAddress", R"([{"when": {"path": "*/XqUserCenterDwr/login"}, "but": {"status": 500}}])",
        {"网络异常: 登录服务器没有回应。请检查网络，再试一次。 [确定]"}, {"500"}},
    {"RefusedConnection",
        R"([{"when": {"path": "*/XqUserCenterDwr/login"}, "answer": {"host": "127.0.0.1", "port": 1}}])",
        {kDisconnected}, {"SocketError:ConnectionRefused"}},
    {"SilentServer", R"([{"when": {"message": "1"}, "but": {"silent": true}}])", {kNoAnswer}, {"返回超时"}},
    {"ClosedConnection", R"([{"when": {"message": "1"}, "but": {"cut": 0}}])", {kDisconnected},
        {"SocketError:NotConnected"}},
    {"CityUnderAttack", R"([{"when": {"message": "1"}, "answer": {"data": 60000}, "but": {"status": 2}}])",
        {"提示: 有人正在攻打您的城。等战斗结束，再登录吧。\n请稍等59s，再登录 [确定]"}, {"ErrorNo:2"}},
    {"IdlePlayer", R"([{"when": {"message": "1"}, "but": {"status": 3}}])",
        {"提示: 您离开太久，连接已经断开。重新登录就能接着玩。 [确定]"}, {"ErrorNo:3"}},
    {"LoginElsewhere", R"([{"when": {"message": "1"}, "but": {"status": -4}}])",
        {"提示: 您的账号刚刚在别处登录，这里已经断开。 [确定]"}, {"ErrorNo:-4"}},
    {"BrokenAccount", R"([{"when": {"message": "1"}, "but": {"status": -1}}])",
        {"提示: 刚才的操作没有成功，也没有花掉任何东西。请重新登录。 [确定]"}, {"ErrorNo:-1"}},
    {"AnyOtherError", R"([{"when": {"message": "1"}, "but": {"status": 7}}])",
        {"提示: 出了点问题（7），刚才的操作没有保存。请重新登录；如果再次出现，请检查磁盘空间。 [确定]"},
        {"ErrorNo:7"}},
};

TEST_F(GameEntryTest, ClientCanBeRepairedAfterALogout) {
  enterCity();
  leave();
  tap("进入游戏");
  tap("修复");
  tap("Button_OK");
  EXPECT_EQ(goOn(), kInTheGame);
}

// During a download, most of the game's texts aren't loaded yet. The messages about the repair must still be readable.
TEST_F(GameEntryTest, ClientCanBeRepairedDuringADownload) {
  local().add(update(kFile, R"("answer": "hello", "but": {"silent": true})"));
  start();
  EXPECT_EQ(message(), kOffer);
  tap("确定");
  tap("修复");
  EXPECT_EQ(message(), "提示: 修复会删除已经下载的更新，并重新检查。\n是否继续？ [取消] [确定]");
  tap("确定");
  EXPECT_EQ(message(), kOffer);
}

INSTANTIATE_TEST_SUITE_P(
    AtEachStep, LoginFaultTest, testing::ValuesIn(kLoginFaults), [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace Ostra
