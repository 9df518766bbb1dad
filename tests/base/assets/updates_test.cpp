#include <cstdio>
#include <map>

#include "../net/ServiceTest.h"
#include "app/Platform.h"
#include "assets/AssetItemManagers.h"
#include "assets/AssetLoadTypeManager.h"
#include "assets/GameVersionManager.h"
#include "core/HandOvers.h"
#include "net/HttpRequestManager.h"
#include "pack/Packing.h"
#include "resources/Archive.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"
#include "world/Files.h"

namespace Ostra::GameVersion {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre, testing::IsEmpty, testing::Contains, testing::HasSubstr;

const fs::path kOffered = fs::temp_directory_path() / fmt::format("ostra-offered-{}", getpid());

// A client whose package was installed at some time, and a server that has another build of the same content.
class Updates : public ServiceTest {
protected:
  using Texts = std::map<std::string, std::string>;  // each an asset

  Updates() : ServiceTest({.answers = "content/service", .files = kOffered}) {
    build(package, 5, {{"rules", "old"}, {"story", "old"}, {"names", "old"}});
    build(kOffered, 6, {{"rules", "new"}, {"story", "old"}, {"names", "new"}, {"songs", "new"}});
    start();
  }
  ~Updates() override { fs::remove_all(kOffered); }

  // What the packer makes of such content.
  void build(const fs::path& folder, int version, const Texts& texts) {
    const fs::path content = dataFolder() / "content";
    replaceFile(content / "version.json", fmt::format(R"({{"GameVersion": "1.2.0", "HotterVersion": {}}})", version));
    Packing packing{content};
    for (const auto& [name, text] : texts)
      packing.files["gameassets/txtdata/" + name] = Archive::write({{name + ".txt", text}});
    packVersion(packing);
    fs::remove_all(folder);
    for (const auto& [place, bytes] : packing.files) replaceFile(folder / place, bytes);
  }

  // As the client starts, up to the login.
  void start() {
    restart();
    service<Platform>().packageFolder = package;
    service<Platform>().dataFolder = data;
    GameConfigManager::Instance().CurrentServerPath = local().address() + "/UserServer/dwr/{0}";
    while (log.take("GameConfig")) {
    }
    handOvers().setWaitMaskActive = [](bool) {};
    OstraHttp::HttpRequestManager::Instance().Init();
    versions = &GameVersionManager::Instance();
    versions->OnError = [this](const std::string& text) { told.push_back(text); };
    versions->OnCannotCheckAssetUpdate = [this](const std::string& text) { told.push_back("can't: " + text); };
    versions->OnCoerceUpdate = [this](const std::string& text) { told.push_back("store: " + text); };
    versions->OnReviewStatus = [this] { told.emplace_back("review"); };
    versions->OnUpdateAssetsSize = [this](int64_t now, int64_t sum) { received = {now, sum}; };
    versions->OnFinish = [this](UpdateFinishState state) {
      told.emplace_back(state == UpdateFinishState::AnewStart ? "updated" : "plays");
    };
    versions->OnNeedAssetUpdate = [this](int64_t size, const std::vector<AssetVersionData>& files) {
      offered = files;
      told.push_back(fmt::format("offers {}", files.size()));
    };
    versions->GetCurrentVersionState([](CheckVersionState state) {
      AssetLoadTypeManager::Instance().Init();
      LoadAssetManager::Instance().LoadMode(
          state == CheckVersionState::UseSandbox ? LoadAssetMode::LocalAssetBundle : LoadAssetMode::PackageAssetBundle);
    });
  }

  // The next thing that the player hears.
  std::string next(double frameTime = 0.001) {
    if (!stepUntil([&] { return !told.empty(); }, frameTime)) return "nothing";
    return std::exchange(told, {}).front();
  }
  std::string check() {
    versions->CheckAppVersionAndSandboxVersion("channel");
    return next();
  }
  std::string download(double frameTime = 0.001) {
    versions->StartDownloadAssets(offered);
    return next(frameTime);
  }
  std::vector<std::string> offeredPaths() const {
    std::vector<std::string> paths;
    for (const AssetVersionData& file : offered) paths.push_back(file.FilePath.substr(strlen("gameassets/txtdata/")));
    return paths;
  }
  static std::string read(const std::string& asset) {
    const auto found = AssetItemManager_TxtData::Instance().GetAssetItem(asset);
    return found ? found->text() : "none";
  }

  const fs::path package = dataFolder() / "package", data = dataFolder() / "data";
  GameVersionManager* versions = nullptr;
  std::vector<std::string> told;
  std::vector<AssetVersionData> offered;
  std::pair<int64_t, int64_t> received;
};

TEST_F(Updates, WhatChangedIsFetchedAndUsedFromTheNextStartOn) {
  EXPECT_EQ(versions->GameVersion, "1.2.0(5)");
  EXPECT_EQ(read("rules"), "old");
  EXPECT_EQ(check(), "offers 3");
  EXPECT_THAT(offeredPaths(), ElementsAre("names", "rules", "songs"));
  EXPECT_EQ(download(), "updated");
  EXPECT_GT(received.first, 0);
  EXPECT_EQ(received.first, received.second);
  EXPECT_EQ(local().count("/files/gameassets/txtdata/story"), 0);

  start();
  EXPECT_EQ(versions->GameVersion, "1.2.0(6)");
  EXPECT_EQ(read("rules") + read("story") + read("songs"), "newoldnew");
  EXPECT_EQ(check(), "plays");
  EXPECT_FALSE(fs::exists(data / "tempFiles") || fs::exists(data / "DownFiles.txt"));

  build(package, 7, {{"rules", "newest"}});  // the whole game was installed anew
  start();
  EXPECT_EQ(versions->GameVersion, "1.2.0(7)");
  EXPECT_EQ(read("rules"), "newest");
  EXPECT_EQ(check(), "plays");
  EXPECT_FALSE(fs::exists(data / "gameassets"));
}

TEST_F(Updates, TheAnswerOfTheServerDecides) {
  const std::string path = "/UserServer/dwr/jsonp/UserBean/checkAllVersion";
  const std::pair<const char*, const char*> kCases[] = {
      {R"("answer": {"cVersionCheckVO": {"result": 2, "url": "http://store"}})", "store: http://store"},
      {R"("answer": {"cVersionCheckVO": {"result": 5, "message": "later"}})", "can't: later"},
      {R"("answer": {"cVersionCheckVO": {"result": 2, "audit": 2}})", "review"},
      {R"("answer": {"cVersionCheckVO": {"result": 9}})", "strange-9"},
      {R"("answer": "<html>")", "no-check"},
      {R"("answer": "", "but": {"refuse": true})", "no-check"},
  };
  for (const auto& [answer, heard] : kCases) {
    local().add(fmt::format(R"({{"when": {{"path": "{}"}}, {}}})", path, answer));
    EXPECT_EQ(check(), heard) << answer;
  }
  const JsonObject asked = local().request(path);
  EXPECT_EQ(jsonText(asked.at("param0")) + jsonText(asked.at("param1")), "channel1.2.0(5)");
  EXPECT_TRUE(log.take("未处理的服务器返回 9"));
  EXPECT_TRUE(log.take("---httpMessage Error") && log.take("---httpMessage Error"));
  EXPECT_TRUE(log.take("请求错误"));
}

}  // namespace
}  // namespace Ostra::GameVersion
