#include "BenchmarkedClient.h"

#include <pthread.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <thread>

#include "Bench.h"
#include "boot/Client.h"
#include "core/GameConfigManager.h"
#include "login/LoginHelper.h"
#include "net/HttpRequestManager.h"
#include "scenes/BeforInGameLoadManager.h"
#include "scenes/GameSceneManager.h"
#include "town/PlayerScene.h"
#include "values/Error.h"
#include "world/Files.h"

namespace Ostra::bench {

namespace {

constexpr double kFrame = 1. / 30, kLongestWait = 60;  // seconds

double secondsOf(clockid_t clock) {
  timespec time{};
  clock_gettime(clock, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

}  // namespace

BenchmarkedClient::BenchmarkedClient(const std::string& city)
    : folder_{std::filesystem::temp_directory_path() / fmt::format("ostra-bench-{}", getpid())},
      now_(std::chrono::floor<std::chrono::microseconds>(std::chrono::system_clock::now())),
      service_({.answers = "content/service",
          .files = "packed",
          .keepsRequests = true,
          .tell =
              [this](const std::string& line) {
                clockid_t clock{};
                if (pthread_getcpuclockid(pthread_self(), &clock) == 0) serviceClock_ = clock;
                // After a refusal the client returns to the login, and the benchmark only times out.
                if (line.find(" is refused: ") != std::string::npos) fmt::print(stderr, "{}\n", line);
              },
          .clock = [this] { return now_.load(); }}),
      window_("Ostra", 1136, 640, Window::Kind::Offscreen) {
  replaceFile(folder_.path / "settings/ServerPaths.json", service_.clientSettings());
  service_.player("bench", city);
  world_.clock.wallClock = [this] { return now_.load(); };
  startClient({.data = folder_.path / "data", .settings = folder_.path / "settings"});
  const auto& scenes = KvLib::GameSceneManager::Instance();
  stepUntil([&] { return scenes.Status() == KvLib::LoadGameSceneStatus::LoadFinished; }, "the login");
  GameConfigManager::Instance().JumpOverGuide = true;
}

void BenchmarkedClient::logIn() {
  bool isReady = false;
  BeforInGameLoadManager::Instance().Load({}, [&] { isReady = true; });
  stepUntil([&] { return isReady; }, "the tables");
  LoginHelper& login = LoginHelper::Instance();
  login.RegisterLogin(false, "bench:bench", [&login] { login.BeginGame(); });
  stepUntil([&] { return service_.count("1") > 0; }, "the answer to the login");
}

void BenchmarkedClient::enterCity() {
  bool isThere = false;
  const Subscription opening = PlayerScene::OnOpened->add([&](const Ref<Object>&) { isThere = true; });
  stepUntil([&] { return isThere; }, "the city");
  benchmark::DoNotOptimize(window_.picture());
}

void BenchmarkedClient::stepWorld() {
  now_ = now_.load() + std::chrono::microseconds(std::llround(kFrame * 1e6));
  world_.step(kFrame);
}

void BenchmarkedClient::step() {
  const double before = processorTime();
  stepWorld();
  longestFrame = std::max(longestFrame, processorTime() - before);
}

double BenchmarkedClient::frame() {
  constexpr int kFrames = 45;
  std::vector<double> seconds;
  for (int i = 0; i < repetitions(kFrames); ++i) {
    const double before = processorTime();
    stepWorld();
    window_.draw();
    seconds.push_back(processorTime() - before);
  }
  return median(seconds);
}

void BenchmarkedClient::stepUntil(const std::function<bool()>& isSo, const char* what) {
  const double end = secondsOf(CLOCK_MONOTONIC) + kLongestWait;
  while (!isSo()) {
    if (secondsOf(CLOCK_MONOTONIC) > end) throw Error("Timed out while waiting for {}", what);
    step();
    // The time-outs of web requests count game time. So while a request is running, a frame takes as long as in the
    // game: otherwise the request would time out if the service is slow.
    const bool isWaiting = OstraHttp::HttpRequestManager::Instance().Running() > 0;
    std::this_thread::sleep_for(std::chrono::duration<double>(isWaiting ? kFrame : 0.001));
  }
}

double BenchmarkedClient::processorTime() const {
  const clockid_t service = serviceClock_;
  return secondsOf(CLOCK_PROCESS_CPUTIME_ID) - (service == -1 ? 0 : secondsOf(service));
}

std::vector<double> BenchmarkedClient::inSeparateProcess(const std::function<std::vector<double>()>& work) {
  int results[2];
  if (pipe(results) != 0) throw Error("Creating a pipe to the benchmark process failed");
  const pid_t client = fork();
  if (client == 0) {
    const std::vector<double> found = work();
    const size_t size = found.size() * sizeof(double);
    _exit(write(results[1], found.data(), size) == static_cast<ssize_t>(size) ? 0 : 1);
  }
  close(results[1]);
  std::vector<double> found(16);
  const ssize_t size = read(results[0], found.data(), found.size() * sizeof(double));
  close(results[0]);
  int status = 0;
  rusage used{};
  if (client < 0 || wait4(client, &status, 0, &used) != client || status != 0 || size < 0)
    throw Error("The benchmark process failed with wait status {}", status);
  found.resize(static_cast<size_t>(size) / sizeof(double));
  found.push_back(static_cast<double>(used.ru_maxrss) / 1024);
  return found;
}

}  // namespace Ostra::bench
