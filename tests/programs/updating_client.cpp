#include <chrono>
#include <cstdio>
#include <thread>

#include "app/Platform.h"
#include "assets/AssetItemManagers.h"
#include "assets/AssetLoadTypeManager.h"
#include "assets/GameVersionManager.h"
#include "net/HttpRequestManager.h"
#include "world/Global.h"

using namespace Ostra;
using namespace Ostra::GameVersion;

// Starts as the client does, reads the assets that it is told of, updates itself, and ends where the game would begin:
//
//   updating_client PACKAGE DATA SERVICE ASSET...
//
// It prints what a player would notice, a line each. Tests kill it at every change that it makes to the disk.
int main(int argc, char** argv) {
  const World world;
  World::current().clock.setFixedDelta(0.01f);
  service<Platform>().packageFolder = argv[1];
  service<Platform>().dataFolder = argv[2];
  GameConfigManager::Instance().CurrentServerPath = std::string(argv[3]) + "/UserServer/dwr/{0}";
  OstraHttp::HttpRequestManager::Instance().Init();

  std::atomic<bool> isOver = false;
  const auto end = [&](const std::string& how) {
    fmt::print("{}\n", how);
    isOver = true;
  };
  GameVersionManager& versions = GameVersionManager::Instance();
  versions.OnError = [&](const std::string& text) { end("stops " + text); };
  versions.OnNeedAssetUpdate = [&](int64_t, const std::vector<AssetVersionData>& files) {
    versions.StartDownloadAssets(files);
  };
  versions.OnFinish = [&](UpdateFinishState state) {
    end(state == UpdateFinishState::AnewStart ? "updated" : "plays " + versions.GameVersion);
  };

  versions.GetCurrentVersionState([&](CheckVersionState state) {
    AssetLoadTypeManager::Instance().Init();
    LoadAssetManager::Instance().LoadMode(
        state == CheckVersionState::UseSandbox ? LoadAssetMode::LocalAssetBundle : LoadAssetMode::PackageAssetBundle);
    for (int i = 4; i < argc; ++i) {
      const auto asset = AssetItemManager_TxtData::Instance().GetAssetItem(argv[i]);
      fmt::print("{} {}\n", argv[i], asset ? asset->text() : "is missing");
    }
    versions.CheckAppVersionAndSandboxVersion("channel");
  });
  using Clock = std::chrono::steady_clock;
  for (Clock::time_point last = Clock::now(); !isOver.load();) {
    std::this_thread::sleep_for(std::chrono::microseconds(200));
    const Clock::time_point now = Clock::now();
    World::current().step(std::chrono::duration<double>(now - last).count());
    last = now;
  }
}
