#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <ctime>
#include <thread>

#include "Bench.h"
#include "app/Window.h"
#include "boot/Client.h"
#include "login/LoginHelper.h"
#include "scenes/BeforInGameLoadManager.h"
#include "scenes/GameSceneManager.h"
#include "service/LocalService.h"
#include "town/PlayerScene.h"
#include "values/Error.h"
#include "world/Files.h"
#include "world/World.h"

namespace Ostra::bench {
namespace {

constexpr int kRecords = 400;
constexpr double kFrame = 1. / 30;

// All kinds of buildings, next to each other as far as there is ground.
std::string fullCity() {
  constexpr const char* kKinds[] = {"GoldMine", "OilWell", "Tree", "Tower", "Rock", "Barrack", "Tree", "Work"};
  constexpr int kColumns = 20, kCellsBetween = 3;
  JsonArray things;
  for (int i = 0; i < kRecords; ++i)
    things.push_back({{"codename", kKinds[i % std::size(kKinds)]},
        {"pos", {{"x", kCellsBetween * (i % kColumns)}, {"y", kCellsBetween * (i / kColumns)}}}});
  return writeJson(JsonObject{{"level", 12}, {"instances", things}});
}

double processorSeconds() {
  timespec time{};
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

struct Entry {
  double processorTime = 0, longestFrame = 0;  // seconds
};

// From the answer of the game server to the first picture of the city. Frames before it are stepped, not drawn: that is
// the work of a graphics card.
Entry enterTheCity(const std::filesystem::path& folder) {
  LocalService service({.answers = "content/service", .files = "packed"});
  replaceFile(folder / "settings/ServerPaths.json", service.clientSettings());
  service.player("bench", fullCity());
  World world;
  startClient({.data = folder / "data", .settings = folder / "settings"});
  const Window window("Ostra", 1136, 640, Window::Kind::Offscreen);

  bool isReady = false, isThere = false;
  double longest = 0;
  const auto stepUntil = [&](const auto& isSo, const char* what) {
    const double begin = processorSeconds();
    while (!isSo()) {
      const double before = processorSeconds();
      World::current().step(kFrame);
      longest = std::max(longest, processorSeconds() - before);
      if (longest > 60 || before - begin > 60) throw Error("Waited in vain for {}", what);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
  };

  const auto& scenes = KvLib::GameSceneManager::Instance();
  stepUntil([&] { return scenes.Status() == KvLib::LoadGameSceneStatus::LoadFinished; }, "the login");
  BeforInGameLoadManager::Instance().Load({}, [&] { isReady = true; });
  stepUntil([&] { return isReady; }, "the tables");
  const Subscription opening = PlayerScene::OnOpened->add([&](const Ref<Object>&) { isThere = true; });
  LoginHelper& login = LoginHelper::Instance();
  login.RegisterLogin(false, "bench:bench", [&] {
    login.rServerListData->userServerInfoArray.push_back({login.ServerID, "bench"});
    login.BeginGame();
  });
  stepUntil([&] { return service.count("1") > 0; }, "the answer to the login");

  longest = 0;
  const double begin = processorSeconds();
  stepUntil([&] { return isThere; }, "the city");
  benchmark::DoNotOptimize(window.picture());
  return {processorSeconds() - begin, longest};
}

// In a process of its own, whose memory is the client's.
void theFullCity() {
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("ostra-enter-{}", getpid());
  int results[2];
  if (pipe(results) != 0) throw Error("Measuring the way into the city: there is no pipe");
  const pid_t client = fork();
  if (client == 0) {
    const Entry entry = enterTheCity(folder);
    _exit(write(results[1], &entry, sizeof entry) == sizeof entry ? 0 : 1);
  }
  int status = 0;
  rusage used{};
  Entry entry;
  if (client < 0 || wait4(client, &status, 0, &used) != client || status != 0 ||
      read(results[0], &entry, sizeof entry) != sizeof entry)
    throw Error("Measuring the way into the city: the client ended with {}", status);
  close(results[0]);
  close(results[1]);
  std::filesystem::remove_all(folder);
  figure("processor_time_into_a_full_city", entry.processorTime, "s", 1.5);
  figure("longest_frame_into_a_full_city", entry.longestFrame * 1000, "ms", 40);
  figure("memory_in_a_full_city", static_cast<double>(used.ru_maxrss) / 1024, "MB", 350);
}

const Set kEnter("enter", &theFullCity);

}  // namespace
}  // namespace Ostra::bench
