#include <map>

#include "DiskFaults.h"
#include "app/Platform.h"
#include "assets/AssetItemManagers.h"
#include "assets/AssetLoadTypeManager.h"
#include "assets/GameVersionManager.h"
#include "core/Hooks.h"
#include "core/Md5Util.h"
#include "net/HttpRequestManager.h"
#include "net/ServiceTest.h"
#include "pack/Packing.h"
#include "resources/Archive.h"
#include "tables/ContentTables.h"
#include "tables/LanguageManager.h"
#include "world/Files.h"

namespace Ostra::GameVersion {
namespace {

namespace fs = std::filesystem;
using testing::ElementsAre;

const fs::path kOffered = fs::temp_directory_path() / fmt::format("ostra-offered-{}", getpid());

// A client with an installed package, and a server that offers a newer version.
class Updates : public ServiceTest {
protected:
  using Texts = std::map<std::string, std::string>;  // texts by the name of their asset

  Updates() : ServiceTest({.answers = "content/service", .files = kOffered}) {
    build(package, 5, {{"rules", "old"}, {"story", "old"}, {"names", "old"}});
    build(kOffered, 6, {{"rules", "new"}, {"story", "old"}, {"names", "new"}, {"songs", "new"}});
    start();
  }
  ~Updates() override { fs::remove_all(kOffered); }

  // Writes the files that the packer makes from these texts.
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

  // Restarts the client and prepares the check for updates.
  void start() {
    restart();
    service<Platform>().packageFolder = package;
    service<Platform>().dataFolder = data;
    GameConfigManager::Instance().CurrentServerPath = local().address() + "/UserServer/dwr/{0}";
    LanguageManager::SetLanguageType(LanguageType::CN);
    loadTable("LanguageFirst",
        "ListID CN\nUI_ServerErrorMessgae_01 no-check\nUI_ServerErrorMessgae_02 no-package\n"
        "UI_ServerErrorMessgae_03 strange-{0}\nUI_ServerErrorMessgae_04 no-files\n"
        "UI_ServerErrorMessgae_05 no-download\nUI_Dialog_Update_8 no-writing\nUI_ServerErrorMessgae_06 "
        "no-list\nUI_ServerErrorMessgae_15 {0}");
    log.take("游戏配置未初始化");
    hooks().setWaitMaskActive = [](bool) {};
    OstraHttp::HttpRequestManager::Instance().Init();
    versions = &GameVersionManager::Instance();
    versions->OnError = [this](const std::string& text) { told.push_back(text); };
    versions->OnCannotCheckAssetUpdate = [this](const std::string& text) { told.push_back("can't: " + text); };
    versions->OnCoerceUpdate = [this](const std::string& text) { told.push_back("store: " + text); };
    versions->OnReviewStatus = [this] { told.emplace_back("review"); };
    versions->OnUpdateAssetsSize = [this](int64_t now, int64_t sum) { received = {now, sum}; };
    versions->OnFinish = [this](UpdateFinishState state) {
      constexpr const char* kEnds[] = {"plays with the package", "updated", "plays"};
      told.emplace_back(kEnds[static_cast<size_t>(state)]);
    };
    versions->OnNeedAssetUpdate = [this](int64_t size, const std::vector<AssetVersionData>& files) {
      offered = files;
      told.push_back(fmt::format("offers {}", files.size()));
    };
    versions->GetCurrentVersionState([this](CheckVersionState) {
      AssetLoadTypeManager::Instance().Init();
      LoadAssetManager::Instance().LoadMode(versions->startMode());
    });
  }

  // Returns the next report of the client, or "nothing".
  std::string next() {
    if (!stepUntil([&] { return !told.empty(); })) return "nothing";
    return std::exchange(told, {}).front();
  }
  std::string check() {
    versions->CheckAppVersionAndSandboxVersion("channel");
    return next();
  }
  std::string download() {
    versions->StartDownloadAssets(offered);
    return next();
  }
  // Downloads all offered files except `asset`, for which the server fails.
  void downloadUpTo(const std::string& asset) {
    local().add(fmt::format(
        R"({{"when": {{"path": "/files/gameassets/txtdata/{}"}}, "but": {{"status": 500, "wait": 300}}, "times": 1}})",
        asset));
    EXPECT_EQ(download(), "no-download");
    EXPECT_TRUE(log.take("下载资源失败: ProtocolError"));
    EXPECT_TRUE(log.take("请求错误"));
  }
  // Checks for updates and installs them, until nothing is left to download. Restarts the client after each check.
  void playUntilUpToDate() {
    for (std::string heard; heard != "plays"; start()) {
      heard = check();
      if (heard.starts_with("offers")) heard = download();
      ASSERT_TRUE(heard == "updated" || heard == "plays") << heard;
    }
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

TEST_F(Updates, ChangedFilesAreDownloadedAndUsedAfterRestart) {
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

  build(package, 7, {{"rules", "newest"}});  // like an update of the whole app by a store
  start();
  EXPECT_EQ(versions->GameVersion, "1.2.0(7)");
  EXPECT_EQ(read("rules"), "newest");
  EXPECT_EQ(check(), "plays");
  EXPECT_FALSE(fs::exists(data / "gameassets"));
}

TEST_F(Updates, ServerAnswerDecidesHowTheCheckEnds) {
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

TEST_F(Updates, MissingFileListIsReportedAndTheNextCheckWorks) {
  const std::pair<const char*, const char*> kCases[] = {
      {R"("but": {"status": 404})", "no-list"},
      {R"("but": {"cut": 200})", "no-list"},
      {R"("answer": "{\"FilesData\": [{")", "no-list"},
      {R"("answer": {"FilesData": null})", "no-files"},
  };
  for (const auto& [answer, heard] : kCases) {
    local().add(fmt::format(R"({{"when": {{"path": "/files/VersionManifest.txt"}}, "times": 1, {}}})", answer));
    EXPECT_EQ(check(), heard) << answer;
  }
  local().add(R"({"when": {"path": "/files/VersionManifest.txt"}, "times": 1, "but": {"silent": true}})");
  versions->CheckAppVersionAndSandboxVersion("channel");
  ASSERT_TRUE(stepUntil([&] { return local().count("/files/VersionManifest.txt") == 5; }));
  frames(1, 10.1);
  EXPECT_EQ(next(), "no-list");
  log.clear();
  EXPECT_EQ(check(), "offers 3");
}

TEST_F(Updates, CorruptFileIsntInstalledAndIsDownloadedAgainNextTime) {
  check();
  local().add(
      R"({"when": {"path": "/files/gameassets/txtdata/rules"}, "but": {"garble": true, "wait": 300}, "times": 1})");
  EXPECT_EQ(download(), "no-download");
  EXPECT_TRUE(log.take("differs from the size or hash in the manifest"));

  start();
  EXPECT_EQ(read("rules"), "old");
  EXPECT_EQ(check(), "offers 1");
  EXPECT_THAT(offeredPaths(), ElementsAre("rules"));
  EXPECT_EQ(download(), "updated");
  start();
  EXPECT_EQ(read("rules") + read("names"), "newnew");
}

TEST_F(Updates, FileLongerThanItsListedSizeIsRefused) {
  check();
  const std::string path = "gameassets/txtdata/rules";
  local().add(writeJson(JsonObject{{"when", {{"path", "/files/" + path}}}, {"answer", std::string(3 << 20, 'x')}}));
  std::erase_if(offered, [&](const AssetVersionData& file) { return file.FilePath != path; });
  ASSERT_EQ(offered.size(), 1u);
  EXPECT_EQ(download(), "no-download");
  EXPECT_TRUE(log.take("is longer than"));
  EXPECT_LE(readFile(data / "tempFiles" / path).value_or("").size(), static_cast<size_t>(offered[0].FileSize));
}

TEST_F(Updates, TotalSizeOfAnUpdateDoesntOverflow) {
  constexpr int64_t kMost = std::numeric_limits<int64_t>::max();
  JsonArray files;
  for (const char* const name : {"a", "b"})
    files.push_back({{"FilePath", std::string("gameassets/txtdata/") + name}, {"FileSize", kMost}, {"FileMD5", name}});
  local().add(writeJson(
      JsonObject{{"when", {{"path", "/files/VersionManifest.txt"}}}, {"answer", JsonObject{{"FilesData", files}}}}));
  int64_t offeredSize = 0;
  versions->OnNeedAssetUpdate = [&](int64_t size, const std::vector<AssetVersionData>&) {
    offeredSize = size;
    told.emplace_back("offers");
  };
  EXPECT_EQ(check(), "offers");
  EXPECT_EQ(offeredSize, kMost);
}

// The path in the file list determines where the client writes a file.
TEST_F(Updates, FileListCantNameFilesOutsideTheAssets) {
  check();
  const std::string bytes = "anything", md5 = GenUtil::Util::Md5Util::Md5Sum(bytes);
  local().add(R"({"when": {"path": "/*"}, "answer": "anything"})");
  const auto filesOf = [&] {
    std::vector<std::string> files;
    for (const auto& entry : fs::recursive_directory_iterator(dataFolder())) files.push_back(entry.path());
    std::ranges::sort(files);
    return files;
  };
  replaceFile(data / "DownFiles.txt", "{}");
  const std::vector<std::string> before = filesOf();
  for (const std::string path :
      {"", "a", "/etc/a", "../a", "VersionData.txt", "gameassets/txtdata", "gameassets/txtdata/",
          "gameassets/txtdata/../../VersionData.txt", "gameassets/txtdata/../../../a", "gameassets//a",
          "gameassets/txtdata/./a", "gameassets/txtdata/a\\b", "gameassets/nokind/a", "LocalData/7/a"}) {
    offered = {{path, 8, md5}};
    EXPECT_EQ(download(), "no-download") << path;
    EXPECT_TRUE(log.take("isn't the path of an asset"));
  }
  EXPECT_EQ(filesOf(), before);
}

TEST_F(Updates, FileRevertedByANewerVersionIsFetchedAgain) {
  check();
  download();
  build(kOffered, 7, {{"rules", "newest"}, {"story", "old"}, {"names", "new"}, {"songs", "newest"}});
  start();
  EXPECT_EQ(check(), "offers 2");
  downloadUpTo("songs");

  build(kOffered, 8, {{"rules", "new"}, {"story", "old"}, {"names", "new"}, {"songs", "newest"}});
  start();
  EXPECT_EQ(check(), "offers 2");
  EXPECT_THAT(offeredPaths(), ElementsAre("rules", "songs"));
  downloadUpTo("rules");
  start();
  EXPECT_EQ(check(), "offers 1");
  EXPECT_EQ(download(), "updated");
  start();
  EXPECT_EQ(read("rules") + read("songs"), "newnewest");
}

TEST_F(Updates, WithdrawnUpdateLeavesTheOldFilesInUse) {
  check();
  downloadUpTo("songs");
  build(kOffered, 5, {{"rules", "old"}, {"story", "old"}, {"names", "old"}});
  for (int i = 0; i < 2; ++i) {
    start();
    EXPECT_EQ(check(), "plays");
    EXPECT_EQ(read("rules") + read("names"), "oldold");
  }
}

// The files "rules" and "names" must have the same version. The second update is interrupted, and at the next start the
// server may offer another version.
TEST_F(Updates, FilesOfDifferentVersionsAreNeverMixed) {
  struct Interruption {
    const char* name;
    int version;           // the version on the server at the next start
    std::string text;      // its text in both files
    bool damages = false;  // damages the saved state of the update
  };
  const Interruption kCases[] = {
      {"the same version", 7, "newest"},
      {"a newer version", 8, "corrected"},
      {"a newer version with the old files", 8, "new"},
      {"the update was withdrawn", 6, "new"},
      {"the server has gone back further", 5, "old"},
      {"the saved state is damaged", 7, "newest", true},
  };
  const auto offer = [this](int version, const std::string& text) {
    build(kOffered, version, {{"rules", text}, {"story", "old"}, {"names", text}});
  };
  for (const Interruption& each : kCases)
    for (const bool hasBegun : {false, true}) {  // false: the player has closed the client at the question
      SCOPED_TRACE(fmt::format("{}, {}", each.name, hasBegun ? "some files have arrived" : "no file has arrived"));
      fs::remove_all(data);
      start();
      offer(6, "new");
      playUntilUpToDate();
      EXPECT_EQ(read("rules") + read("names"), "newnew");

      offer(7, "newest");
      EXPECT_EQ(check(), "offers 2");
      if (hasBegun) downloadUpTo("rules");
      if (each.damages) replaceFile(data / "DownFiles.txt", "{\"Copy");
      offer(each.version, each.text);
      start();
      EXPECT_EQ(read("rules") + read("names"), "oldold");
      playUntilUpToDate();
      EXPECT_EQ(read("rules") + read("names"), each.text + each.text);
      log.clear();
    }
}

TEST_F(Updates, TenFilesDownloadAtOnceAndTimeoutsAreRetried) {
  Texts many;
  for (int i = 0; i < 12; ++i) many["text" + std::to_string(i)] = "new";
  build(kOffered, 6, many);
  EXPECT_EQ(check(), "offers 12");
  local().add(R"({"when": {"path": "/files/gameassets/*"}, "but": {"silent": true}, "answer": "", "times": 10})");
  versions->StartDownloadAssets(offered);
  const auto asked = [&] {
    return std::ranges::count_if(local().requests(),
        [](const JsonObject& request) { return jsonText(request.at("path")).find("txtdata") != std::string::npos; });
  };
  ASSERT_TRUE(stepUntil([&] { return asked() == 10; }));
  stepAWhile();
  EXPECT_EQ(asked(), 10);
  frames(1, 10.1);
  EXPECT_EQ(next(), "updated");
  EXPECT_EQ(asked(), 22);
  for (int i = 0; i < 10; ++i) EXPECT_TRUE(log.take("下载资源失败: Timeout") && log.take("请求错误:Timeout"));
}

TEST_F(Updates, DamagedFileListIsReplacedByThatOfTheInstalledPackage) {
  check();
  download();
  for (const char* damaged : {"{\"Files", "{}", "[]"}) {
    build(kOffered, 7, {{"rules", "newest"}, {"story", "old"}, {"names", "old"}});
    start();
    replaceFile(data / "VersionManifest.txt", damaged);
    EXPECT_EQ(check(), "offers 1") << damaged;
    EXPECT_EQ(download(), "updated");
    log.clear();
    start();
    EXPECT_EQ(read("rules") + read("names"), "newestold");
    build(kOffered, 6, {});
    fs::remove(data / "VersionData.txt");
  }
}

TEST_F(Updates, DamagedFileFallsBackToThePackageUntilItIsFetchedAgain) {
  check();
  download();
  const fs::path file = data / "gameassets/txtdata/rules";
  const std::string whole = *readFile(file);
  for (const std::string& damaged :
      {std::string(), whole.substr(0, whole.size() / 2), std::string(whole.size(), 'x')}) {
    replaceFile(file, damaged);
    start();
    EXPECT_EQ(read("rules") + read("names"), "oldnew");
    EXPECT_EQ(check(), "offers 1");
    EXPECT_EQ(download(), "updated");
    start();
    EXPECT_EQ(read("rules"), "new");
    log.clear();
  }
}

TEST_F(Updates, UpdatedFilesAreFoundIfTheirListIsMissingOrDamaged) {
  check();
  download();
  for (const char* damaged : {"", "{", "noise"}) {
    if (*damaged)
      replaceFile(data / "AssetLoadTypeData.txt", damaged);
    else
      fs::remove(data / "AssetLoadTypeData.txt");
    start();
    EXPECT_EQ(read("rules") + read("story") + read("names"), "newoldnew") << damaged;
    log.clear();
  }
}

TEST_F(Updates, FullDiskKeepsThePackageInUse) {
  const auto checkWithFullDisk = [this] {
    std::string heard;
    withFullDisk(1, [&] { heard = check(); }, data.string());
    log.clear();
    return heard;
  };
  // The server has newer files, but the client can't save them.
  EXPECT_EQ(checkWithFullDisk(), "no-writing");
  build(kOffered, 5, {{"rules", "old"}, {"story", "old"}, {"names", "old"}});
  start();
  EXPECT_EQ(checkWithFullDisk(), "plays with the package");
  EXPECT_EQ(read("rules"), "old");
}

TEST_F(Updates, UnreadableFolderIsReported) {
  check();
  downloadUpTo("songs");
  start();
  const fs::path folder = data / "gameassets/txtdata";
  fs::remove_all(folder);
  fs::create_symlink(folder, folder);  // the system can't follow a link to itself
  EXPECT_EQ(check(), "no-writing");
  EXPECT_TRUE(log.take("The update of the game's files failed"));
}

TEST_F(Updates, RemovedFileIsFetchedAtTheNextCheck) {
  check();
  download();
  start();
  versions->RemoveSandboxAssetVersionData("gameassets/txtdata/rules");
  EXPECT_FALSE(fs::exists(data / "gameassets/txtdata/rules"));
  start();
  EXPECT_EQ(check(), "offers 1");
  EXPECT_EQ(download(), "updated");
  start();
  EXPECT_EQ(read("rules"), "new");
  EXPECT_EQ(check(), "plays");
}

TEST_F(Updates, ClientRecoversFromAnInterruptedDeletionOfUpdatedFiles) {
  int change = 0;
  for (bool happened = true; happened;) {
    playUntilUpToDate();
    ASSERT_EQ(read("rules") + read("story") + read("names"), "newoldnew") << change;
    happened = crashesAt(++change, [this] { versions->DeleteSandBoxAssets(); });
    start();
    ASSERT_NE(read("rules"), "none") << change;
  }
  EXPECT_GT(change, 8);
}

}  // namespace
}  // namespace Ostra::GameVersion
