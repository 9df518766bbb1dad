#include "app/Platform.h"
#include "assets/Download.h"
#include "assets/DownloadCacheFileManager.h"
#include "assets/LoadCache.h"
#include "core/Hooks.h"
#include "core/Md5Util.h"
#include "drawing/PictureFile.h"
#include "net/HttpRequestManager.h"
#include "net/ServiceTest.h"
#include "world/Files.h"

namespace Ostra {
namespace {

namespace fs = std::filesystem;
using DownloadFileFromServer::CacheAssetType, DownloadFileFromServer::DownloadCacheFileManager;
using testing::ElementsAre, testing::HasSubstr;

const fs::path kOnServer = fs::temp_directory_path() / fmt::format("ostra-web-{}", getpid());

class WebFiles : public ServiceTest {
protected:
  WebFiles() : ServiceTest({.answers = "content/service", .files = kOnServer}) {
    dataFolder();
    start();
  }
  ~WebFiles() override { fs::remove_all(kOnServer); }

  void start() {
    restart();
    masks = 0;
    hooks().setWaitMaskActive = [this](bool open) { masks += open ? 1 : -1; };
    OstraHttp::HttpRequestManager::Instance().Init();
  }
  std::string address(const std::string& file) { return local().address() + "/files/" + file; }
  int asked(const std::string& file) { return local().count("/files/" + file); }
  static void putOnServer(const std::string& file, int width) {
    replaceFile(kOnServer / file, writePng(Texture(width, 1, {1, 0, 0, 1})));
  }

  // Returns the widths of the pictures; 0: the picture couldn't be loaded.
  std::vector<int> show(const std::vector<std::string>& files) {
    auto& cache = DownloadCacheFileManager::Instance();
    OrderedMap<std::string, CacheAssetType> wanted;
    for (const std::string& file : files) wanted[address(file)] = CacheAssetType::Texture2D;
    bool ready = false;
    cache.ReadyAssets(wanted, [&] { ready = true; });
    EXPECT_EQ(masks, ready ? 0 : 1);
    EXPECT_TRUE(stepUntil([&] { return ready; }));
    EXPECT_EQ(masks, 0);
    std::vector<int> widths;
    for (const std::string& file : files) {
      const auto picture = cache.GetCacheAsset<Texture>(address(file));
      widths.push_back(picture ? picture->width() : 0);
    }
    return widths;
  }

  int masks = 0;
};

TEST_F(WebFiles, PictureIsFetchedOnceUntilItChangesOnTheServer) {
  putOnServer("notice.png", 3);
  EXPECT_THAT(show({"notice.png"}), ElementsAre(3));
  EXPECT_THAT(show({"notice.png"}), ElementsAre(3));
  EXPECT_EQ(asked("notice.png"), 1);
  frames(52);  // the client writes the list of its cached files after five seconds
  const auto index = readFile(dataFolder() / "DownloadFileFromServer/CacheFileList.txt");
  EXPECT_THAT(
      index.value_or(""), HasSubstr(R"([{"FileName":"notice","ExtensionName":".png","FilePath":"notice.png",)"));

  start();  // after a restart, the client only checks whether the picture's size has changed
  putOnServer("notice.png", 3);
  EXPECT_THAT(show({"notice.png"}), ElementsAre(3));
  DownloadCacheFileManager::Instance().ClearCacheAssets();
  EXPECT_THAT(show({"notice.png"}), ElementsAre(3));
  EXPECT_EQ(asked("notice.png"), 2);

  start();
  putOnServer("notice.png", 300);
  EXPECT_THAT(show({"notice.png"}), ElementsAre(300));
  DownloadCacheFileManager::Instance().ClearCacheFile();
  EXPECT_FALSE(fs::exists(dataFolder() / "DownloadFileFromServer"));
}

// Each address has a file of its own in the cache folder, whatever the address ends in.
TEST_F(WebFiles, AddressesWithTheSameFileNameUseSeparateFiles) {
  const std::vector<std::string> files = {"a/1.png", "b/1.png", "c/CacheFileList.txt"};
  for (size_t i = 0; i < files.size(); ++i) putOnServer(files[i], static_cast<int>(i) + 1);
  EXPECT_THAT(show(files), ElementsAre(1, 2, 3));
  frames(52);
  start();
  EXPECT_THAT(show(files), ElementsAre(1, 2, 3));
  EXPECT_THAT(show({}), ElementsAre());

  local().add(R"({"when": {"path": "/*"}, "answer": "x"})");
  show({"d/.."});
  EXPECT_TRUE(log.take("Reading"));
  EXPECT_EQ(std::distance(fs::directory_iterator(dataFolder() / "DownloadFileFromServer"), {}), 5);
}

TEST_F(WebFiles, PictureThatFailedThreeTimesIsRetriedAfterRestart) {
  EXPECT_THAT(show({"late.png"}), ElementsAre(0));
  EXPECT_EQ(asked("late.png"), 3);
  frames(52);
  putOnServer("late.png", 3);
  EXPECT_THAT(show({"late.png"}), ElementsAre(0));
  start();
  EXPECT_THAT(show({"late.png"}), ElementsAre(3));
  for (int i = 0; i < 3; ++i) EXPECT_TRUE(log.take("请求错误:ProtocolError"));
}

TEST_F(WebFiles, DownloadReadsFilesFromTheWebAndThePackage) {
  replaceFile(kOnServer / "a.txt", "web");
  replaceFile(dataFolder() / "package/a.txt", "package");
  std::vector<std::string> told;
  const auto fetch = [&](const std::string& from) {
    told.clear();
    Download::Instance().DownFile(
        from, 7,
        [&](const DownloadResult& fetched, int number) { told.push_back(fetched.bytes + std::to_string(number)); },
        [&](const std::string& error) { told.push_back(error); });
    EXPECT_TRUE(stepUntil([&] { return !told.empty(); }));
    return told.front();
  };
  EXPECT_EQ(fetch(address("a.txt")), "web7");
  EXPECT_EQ(fetch("jar:file://" + (dataFolder() / "package").string() + "!/assets/a.txt"), "package7");
  EXPECT_THAT(fetch(address("none.txt")), HasSubstr("404"));
  EXPECT_EQ(fetch("http://127.0.0.1:1/a"), "couldn't connect to host");
}

TEST_F(WebFiles, DownloadReplacesTheFileOnlyIfTheMd5Matches) {
  const std::string path = dataFolder() / "got.txt", md5 = GenUtil::Util::Md5Util::Md5Sum("web");
  replaceFile(kOnServer / "a.txt", "web");
  replaceFile(path, "old");
  EXPECT_FALSE(LoadCache::DownloadFile(address("a.txt"), path, "0"));
  EXPECT_TRUE(log.take("file down error: " + path));
  EXPECT_EQ(LoadCache::FileToString(path), "old");
  EXPECT_TRUE(LoadCache::DownloadFile(address("a.txt"), path, md5));
  EXPECT_EQ(LoadCache::FileToString(path), "web");
  EXPECT_FALSE(LoadCache::DownloadFile(address("none.txt"), path, md5));
  EXPECT_TRUE(log.take("404"));
}

TEST_F(WebFiles, ResourceVersionIsReadFromTheVersionFile) {
  LoadCache cache;
  EXPECT_FALSE(cache.CheckResourceVesion("7"));
  const std::string folder = dataFolder() / "cache";
  LoadCache::CreateDirectory(folder);
  EXPECT_TRUE(LoadCache::IsExistDirectory(folder));
  EXPECT_FALSE(LoadCache::IsExistFile(folder));
  cache.resourceVersionName = folder + "/version.txt";
  replaceFile(cache.resourceVersionName, "7");
  EXPECT_TRUE(LoadCache::IsExistFile(cache.resourceVersionName));
  EXPECT_TRUE(cache.CheckResourceVesion("7"));
  EXPECT_FALSE(cache.CheckResourceVesion("70"));
}

}  // namespace
}  // namespace Ostra
