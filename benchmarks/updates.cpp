#include <unistd.h>

#include <chrono>
#include <optional>
#include <thread>

#include "Bench.h"
#include "app/Platform.h"
#include "assets/AssetLoadTypeManager.h"
#include "assets/GameVersionManager.h"
#include "core/GameConfigManager.h"
#include "core/Hooks.h"
#include "core/Md5Util.h"
#include "net/HttpRequestManager.h"
#include "reflection/Type.h"
#include "resources/Resources.h"
#include "service/LocalService.h"
#include "world/Files.h"
#include "world/Global.h"

namespace Ostra::bench {
namespace {

using namespace GameVersion;

// Returns 4,000 files, several times as many as the game has.
std::vector<AssetVersionData> allFiles(const std::string& content) {
  std::vector<AssetVersionData> files;
  for (int i = 0; i < 4000; ++i)
    files.push_back({fmt::format("gameassets/particleforbattle/effect_{}", i), static_cast<int64_t>(content.size()),
        GenUtil::Util::Md5Util::Md5Sum(content)});
  return files;
}

// Measures how long it takes to find the files that an update must download.
void measureDifference() {
  const std::vector<AssetVersionData> before = allFiles("old");
  std::vector<AssetVersionData> now = before;
  for (size_t i = 0; i < now.size(); i += 10) now[i].FileMD5 = GenUtil::Util::Md5Util::Md5Sum(now[i].FilePath);

  duration("difference_of_4000_files", "ms", 5, [&] { benchmark::DoNotOptimize(changedFiles(now, before)); });
}

// Measures the time from the offer of an update to the end of its installation. The server answers immediately.
void measureUpdate() {
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / fmt::format("ostra-bench-update-{}", getpid());
  std::filesystem::remove_all(folder);  // an aborted run may have left it
  const VersionData installed{"1.2.0", 5}, offered{"1.2.0", 6};
  LocalService service({});
  service.add({{"when", {{"path", "/centre/*"}}},
      {"answer", {{"cVersionCheckVO", {{"result", 1}}}, {"downUrl", service.address() + "/files"},
                     {"versCode", TypeConverter<VersionData>::write(offered)}}}});
  service.add({{"when", {{"path", "/files/VersionManifest.txt"}}},
      {"answer", TypeConverter<VersionManifest>::write({allFiles("new")})}});
  service.add({{"when", {{"path", "/files/gameassets/*"}}}, {"answer", "new"}});
  replaceFile(folder / "package/VersionData.txt", writeJson(TypeConverter<VersionData>::write(installed)));
  replaceFile(
      folder / "package/VersionManifest.txt", writeJson(TypeConverter<VersionManifest>::write({allFiles("old")})));

  const World world;
  Ostra::service<Resources>().add(std::make_unique<FolderSource>("content/resources"));
  Ostra::service<Platform>().packageFolder = folder / "package";
  Ostra::service<Platform>().dataFolder = folder / "data";
  GameConfigManager::Instance().CurrentServerPath = service.address() + "/centre/{0}";
  hooks().setWaitMaskActive = [](bool) {};
  OstraHttp::HttpRequestManager::Instance().Init();

  using Clock = std::chrono::steady_clock;
  Clock::time_point begin, last = Clock::now();
  std::optional<std::string> end;
  GameVersionManager& versions = GameVersionManager::Instance();
  versions.OnError = [&](const std::string& text) { end = "The update stops: " + text; };
  versions.OnNeedAssetUpdate = [&](int64_t, const std::vector<AssetVersionData>& files) {
    begin = Clock::now();
    versions.StartDownloadAssets(files);
  };
  versions.OnFinish = [&](UpdateFinishState) { end.emplace(); };
  versions.GetCurrentVersionState([&](CheckVersionState) { versions.CheckAppVersionAndSandboxVersion("bench"); });
  while (!end) {
    std::this_thread::sleep_for(std::chrono::microseconds(100));
    World::current().step(std::chrono::duration<double>(Clock::now() - std::exchange(last, Clock::now())).count());
  }
  if (!end->empty()) throw Error("{}", *end);
  printResult("update_of_4000_files", std::chrono::duration<double>(Clock::now() - begin).count(), "s", 5);
  std::filesystem::remove_all(folder);
}

const BenchmarkSuite kUpdates("assets", [] {
  measureDifference();
  measureUpdate();
});

}  // namespace
}  // namespace Ostra::bench
