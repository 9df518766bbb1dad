#include "../../../tools/pack/ScriptSigner.h"
#include "../assets/AssetTest.h"
#include "assets/AssetItemManagers.h"
#include "assets/AssetLoadTypeManager.h"
#include "core/AppPersistentDataPathFileHelper.h"
#include "core/GameConfigManager.h"
#include "interpreter/HotfixManager.h"

namespace Ostra {

class PatchesTest : public AssetTest {
protected:
  PatchesTest() {
    GameConfigManager::Instance().ScriptKey = signer.publicKey();
    log.take("游戏配置未初始化");  // tests have no configuration file
  }

  void install(const std::string& name, const std::string& text) {
    pack("gameassets/hotfixfile/" + lowerCase(name), {{name + ".txt", text}});
  }
  void download(const std::string& name, const Archive::Files& files) {
    const std::string path = "gameassets/hotfixfile/" + lowerCase(name);
    replaceFile(AppPersistentDataPathFileHelper::BasePath() + path, Archive::write(files));
    AssetLoadTypeManager::Instance().AddAssetLoadTypeItem(path);
  }
  std::string loaded(const std::string& name) {
    const auto patch = AssetItemManager_HotfixFile::Instance().GetAssetItem(name);
    return patch ? patch->text() : "none";
  }
  // Starts the patches and waits until all have run.
  void start() {
    bool isOver = false;
    HotfixManager::Instance().Init([&] { isOver = true; });
    framesUntil([&] { return isOver; });
  }

  ScriptSigner signer;
};

TEST_F(PatchesTest, DownloadedPatchRunsOnlyWithAValidSignature) {
  const std::string good = "return 'new'", bad = "return 'stolen'";
  const struct {
    const char* name;
    Archive::Files files;
    const char* expected;
  } cases[] = {
      {"Signed", {{"Signed.txt", good}, {"signature", signer.sign("Signed", good)}}, "return 'new'"},
      {"Changed", {{"Changed.txt", bad}, {"signature", signer.sign("Changed", good)}}, "installed"},
      {"Renamed", {{"Renamed.txt", good}, {"signature", signer.sign("Signed", good)}}, "installed"},
      {"Unsigned", {{"Unsigned.txt", good}}, "installed"},
      {"Foreign", {{"Foreign.txt", good}, {"signature", ScriptSigner().sign("Foreign", good)}}, "installed"},
      {"Twofold", {{"Twofold.bytes", bad}, {"Twofold.txt", good}, {"signature", signer.sign("Twofold", good)}},
          nullptr},
  };
  for (const auto& [name, files, expected] : cases) {
    install(name, "installed");
    download(name, files);
    if (expected)
      EXPECT_EQ(loaded(name), expected) << name;
    else
      EXPECT_NE(loaded(name), bad) << name;
    log.take("is not used");
  }
  replaceFile(AppPersistentDataPathFileHelper::BasePath() + "gameassets/hotfixfile/signed", "damaged");
  AssetItemManager_HotfixFile::Instance().FixedRelease();
  EXPECT_EQ(loaded("Signed"), "installed");
  EXPECT_TRUE(log.take("is not used"));
}

TEST_F(PatchesTest, DownloadedPatchesDontRunWithoutAKey) {
  GameConfigManager::Instance().ScriptKey = "";
  install("Fix", "installed");
  download("Fix", {{"Fix.txt", "new"}, {"signature", signer.sign("Fix", "new")}});
  EXPECT_EQ(loaded("Fix"), "installed");
  EXPECT_TRUE(log.take("is not used"));
}

TEST_F(PatchesTest, PatchesRunAndEndInTheOrderOfTheirList) {
  install("HotfixList", "A\r\nB\n\nC\nD\nE");
  install("A", "print 'A runs' A = {DisposeLuaFuncs = function() print 'A ends' end}");
  install("B", "print 'B runs' B = {DisposeLuaFuncs = function() error 'B is stuck' end} error 'B fails'");
  install("C", "require 'Shared' print 'C runs' C = {DisposeLuaFuncs = function() print 'C ends' end}");
  install("E", "E = setmetatable({}, {}) function E:DisposeLuaFuncs(all) print 'E ends' end");
  install("Shared", "print 'Shared runs'");

  int finished = 0;
  HotfixManager::Instance().Init([&] { ++finished; });
  // Called again while the patches load: at the end, both callbacks are called once.
  HotfixManager::Instance().Init([&] { ++finished; });
  EXPECT_EQ(finished, 0);
  framesUntil([&] { return finished == 2; });
  HotfixManager::Instance().Init([&] { ++finished; });
  EXPECT_EQ(finished, 3);
  EXPECT_TRUE(log.take("B:1: B fails"));
  EXPECT_TRUE(log.take("加载AssetBundle失败:"));  // the patch D doesn't exist
  frames(3);

  HotfixManager::Instance().Dispose();
  EXPECT_TRUE(log.take("B is stuck"));
  std::vector<std::string> lines;
  for (const LogLine& line : log.lines())
    if (line.text.ends_with("runs") || line.text.ends_with("ends")) lines.push_back(line.text);
  EXPECT_THAT(lines, testing::ElementsAre("A runs", "B runs", "Shared runs", "C runs", "A ends", "C ends", "E ends"));
}

TEST_F(PatchesTest, PatchesCanBeDisabledAndDisposedWhileLoading) {
  install("HotfixList", "A");
  install("A", "print 'A runs'");
  int finished = 0;
  HotfixManager::Instance().Init([&] { ++finished; });
  HotfixManager::Instance().Dispose();
  for (int i = 0; i < 20; ++i) frames();
  EXPECT_FALSE(log.take("A runs"));

  GameConfigManager::Instance().CloseHotfix = true;
  HotfixManager::Instance().Init([&] { ++finished; });
  EXPECT_EQ(finished, 1);
  HotfixManager::Instance().Dispose();

  GameConfigManager::Instance().CloseHotfix = false;
  start();
  EXPECT_TRUE(log.take("A runs"));
}

}  // namespace Ostra
