#include "account/GameHelper.h"
#include "app/Platform.h"
#include "assets/AssetPathManager.h"
#include "boot/GameLoop.h"
#include "boot/GameStartLogoScript.h"
#include "core/GameConfigManager.h"
#include "core/Session.h"
#include "module/ModuleTest.h"
#include "net/SendJsonDataToServerHelper.h"
#include "resources/Archive.h"
#include "scenes/BeforInGameLoadManager.h"
#include "scenes/GameSceneManager.h"
#include "scenes/GameScenes.h"
#include "scenes/SceneHooks.h"
#include "state/LocalRecords.h"
#include "tables/ContentTables.h"
#include "ui/UIParams.h"
#include "world/Files.h"

namespace Ostra {

using HotScript::UI::Param::Dialog_MessageUIParam;
using LocalData::SubLocalData::ReadNoticeItem;

namespace {

class GameLoopTest : public ModuleTest {
protected:
  GameLoopTest() {
    loadTables();
    GameLoop::Instance().Init();
    declare("Dialog_MessageUI");
    sceneHooks().firstScene = [this] {
      ++logins;
      return std::make_shared<PlainEngineScene>("Showroom");
    };
  }

  // Returns the text of the dialog that has opened since the last call; empty: none has opened.
  std::string dialog() {
    frames(3);
    const Ref<TestScreen> screen = manager().Get<TestScreen>("Dialog_MessageUI");
    if (!screen) return {};
    last = screen->params.empty() ? screen->args.at(0).as<std::shared_ptr<Dialog_MessageUIParam>>()
                                  : screen->params.back().as<std::shared_ptr<Dialog_MessageUIParam>>();
    manager().Close("Dialog_MessageUI");
    frames(3);
    return last->Context;
  }
  static void reply(int32_t error) { SendJsonDataToServerHelper::Instance().OnResponseCommandID2Error(error); }

  int logins = 0;
  std::shared_ptr<Dialog_MessageUIParam> last;
};

}  // namespace

TEST_F(GameLoopTest, EachServerErrorShowsItsDialog) {
  const std::pair<int32_t, const char*> kCases[] = {
      {2, "有人正在攻打您的城。等战斗结束，再登录吧。"},
      {3, "您离开太久，连接已经断开。重新登录就能接着玩。"},
      {-4, "您的账号刚刚在别处登录，这里已经断开。"},
      {-1, "刚才的操作没有成功，也没有花掉任何东西。请重新登录。"},
      {0, "出了点问题（0），刚才的操作没有保存。请重新登录；如果再次出现，请检查磁盘空间。"},
  };
  for (const auto& [error, text] : kCases) {
    SocketManager::Instance().OnStartConnect();
    reply(error);
    EXPECT_EQ(dialog(), text);
    EXPECT_EQ(last->IsBeAgainst, error == 2);
    EXPECT_EQ(last->IsCloseOnClickConfirm, error == 3);
  }
}

TEST_F(GameLoopTest, LogosAppearOneAfterAnother) {
  const auto logos = makeObject("Logos")->add<GameStartLogoScript>();
  for (int i = 0; i < 3; ++i) {
    const Ref<Animation> logo = makeObject("Logo", logos->object())->add<Animation>();
    logo->clips = {std::make_shared<AnimationClip>()};
    logo->object().setActive(false);
    logos->ShowAnimations.push_back(logo);
  }
  int ends = 0;
  logos->Show([&] { ++ends; });
  const auto shown = [&] {
    return std::ranges::count_if(logos->ShowAnimations, [](auto& each) { return each->object().active(); });
  };
  EXPECT_EQ(shown(), 1);
  frames(19);
  EXPECT_EQ(shown(), 2);
  frames(24);
  EXPECT_EQ(shown(), 3);
  EXPECT_EQ(ends, 0);
  frames(21);
  EXPECT_EQ(ends, 1);
}

TEST_F(GameLoopTest, LostConnectionShowsADialogThatLeadsToTheLogin) {
  World::current().clock.setTimeScale(0);
  SocketManager::Instance().OnError(10061);
  EXPECT_TRUE(log.take("SocketError:ConnectionRefused"));
  EXPECT_EQ(dialog(), "和服务器断开了。您的城没有丢，检查网络后重新登录。");
  reply(3);
  EXPECT_EQ(dialog(), "");
  reply(-5);  // an error that doesn't concern the connection
  EXPECT_EQ(dialog(), "这一仗的仇已经报过了。");
  SocketManager::Instance().OnError(10057);  // the player sends another request, although the connection is lost
  EXPECT_TRUE(log.take("SocketError:NotConnected"));
  EXPECT_EQ(dialog(), "和服务器断开了。您的城没有丢，检查网络后重新登录。");

  SocketManager::Instance().OnStartConnect();
  reply(3);
  EXPECT_NE(dialog(), "");
  last->OnClickOK();
  frames(60);
  EXPECT_EQ(logins, 1);
  EXPECT_EQ(KvLib::GameSceneManager::Instance().CurSceneType(), KvLib::GameSceneType::LoginScene);
}

TEST_F(GameLoopTest, ConnectionLostDuringASceneSwitchIsReportedAfterIt) {
  auto& scenes = KvLib::GameSceneManager::Instance();
  scenes.LoadScene2(std::make_shared<PlainEngineScene>("Showroom"), scenes.kClouds);
  frames(3);
  SocketManager::Instance().OnError(10057);
  EXPECT_EQ(dialog(), "");
  frames(60);
  EXPECT_EQ(scenes.Status(), KvLib::LoadGameSceneStatus::LoadFinished);
  EXPECT_EQ(dialog(), "和服务器断开了。您的城没有丢，检查网络后重新登录。");
  log.clear();
}

TEST_F(GameLoopTest, LogoutSavesPendingRecords) {
  const LocalData::LocalDataParam key{.UserID = 7, .DataType = LocalData::LocalDataType::ReadNotice};
  dataFolder();  // creates the folder in which the client saves its files
  auto& records = LocalData::LocalDataManager::Instance();
  const auto notices = std::make_shared<ReadNoticeItem>();
  notices->Param = key;
  notices->IdList = {4};
  records.SetLocalData(notices);
  session().setLogin(true);

  GameHelper::LogoutAndReloadLoginScene();
  EXPECT_FALSE(session().isLogin());
  const auto kept = records.GetLocalData<ReadNoticeItem>(key);
  ASSERT_TRUE(kept);
  EXPECT_NE(kept, notices);
  EXPECT_THAT(kept->IdList, testing::ElementsAre(4));
}

TEST_F(GameLoopTest, LogoutToTheStartSceneReloadsEverything) {
  ASSERT_TRUE(loadContent());
  const std::weak_ptr<ScriptDomain> module = HotScriptManager::Instance().appdomain();
  GameConfigManager::Instance().DefaultLoadMode = LoadAssetMode::PackageAssetBundle;
  for (const char* name : {"button", "public", "main", "font", "otherassets", "shader"})
    pack(std::string("gameassets/firstload/") + name, {{"Note.txt", ""}});
  for (const std::string screen : {"Panel_LoginWindow", "Dialog_MessageUI"})
    pack("gameassets/gameui/" + lowerCase(screen), {{screen + ".template.json", "{}"}});
  pack("gameassets/exceldata/languagefirst", {{"LanguageFirst.bytes", *contentTables().at("LanguageFirst")}});

  GameHelper::LogoutAndReloadLoginScene(true);
  auto& scenes = KvLib::GameSceneManager::Instance();
  framesUntil([&] { return scenes.CurSceneType() == KvLib::GameSceneType::LoginScene; });
  EXPECT_EQ(logins, 1);
  EXPECT_EQ(scenes.PreviousSceneType(), KvLib::GameSceneType::GameStartScene);
  EXPECT_FALSE(ExcelData::IsLoadData());
  EXPECT_TRUE(HotScriptManager::Instance().appdomain());
  EXPECT_TRUE(module.expired()) << "events of the client must not keep the old module in memory";
}

TEST(ToSocketError, NamesTheErrorOrItsNumber) {
  EXPECT_TRUE(GameHelper::ToSocketError(-1).ends_with("\r\nSocketError"));
  EXPECT_TRUE(GameHelper::ToSocketError(12345).ends_with("\r\n12345"));
}

// While an app store reviews the build, only patches and tables are loaded before the game.
TEST_F(ScreenTest, PatchesAndTablesAreLoadedOnceBeforeTheGame) {
  service<Platform>().packageFolder = dataFolder() / "package";
  LoadAssetManager::Instance().LoadMode(LoadAssetMode::PackageAssetBundle);
  for (const auto& [name, file] : contentTables())
    replaceFile(
        dataFolder() / "package/gameassets/exceldata" / lowerCase(name), Archive::write({{name + ".bytes", *file}}));
  const auto installPatch = [&](const std::string& name, const std::string& text) {
    replaceFile(
        dataFolder() / "package/gameassets/hotfixfile" / lowerCase(name), Archive::write({{name + ".txt", text}}));
  };
  installPatch("HotfixList", "Mended\n");
  installPatch("Mended", "print('patched') Mended = {DisposeLuaFuncs = function() print('unpatched') end}");
  *GameConfigManager::IsReviewStatus = true;

  std::vector<float> progress;
  int finished = 0;
  const auto load = [&] {
    BeforInGameLoadManager::Instance().Load([&](float value) { progress.push_back(value); }, [&] { ++finished; });
  };
  load();
  bool hadTables = false;
  // The first call of Load is still running. The callback of this second call must wait until the tables are loaded.
  BeforInGameLoadManager::Instance().Load({}, [&] { hadTables = ExcelData::IsLoadData(); });
  EXPECT_FALSE(ExcelData::IsLoadData());
  framesUntil([&] { return finished > 0; });
  EXPECT_TRUE(hadTables);
  EXPECT_TRUE(log.take("patched"));
  EXPECT_TRUE(std::ranges::is_sorted(progress));
  EXPECT_EQ(progress.back(), 1);
  EXPECT_GT(ExcelData::GetheroDic().size(), 0u);

  progress.clear();
  load();
  EXPECT_EQ(finished, 2);
  EXPECT_TRUE(progress.empty());
  BeforInGameLoadManager::Instance().Unload();
  EXPECT_TRUE(log.take("unpatched"));
  EXPECT_FALSE(ExcelData::IsLoadData());

  load();
  BeforInGameLoadManager::Instance().Unload();  // cancels the load at once, so the callback must not be called
  framesUntil([end = std::chrono::steady_clock::now() + std::chrono::milliseconds(300)] {
    return std::chrono::steady_clock::now() > end;
  });
  EXPECT_EQ(finished, 2);
}

}  // namespace Ostra
