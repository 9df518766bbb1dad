#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>

#include "Bench.h"
#include "service/LocalService.h"
#include "values/Error.h"
#include "world/Files.h"

namespace Ostra::bench {
namespace {

// Starts the client like a player, up to the picture of the login window after the clouds. Earlier frames aren't drawn,
// because drawing is the work of a graphics card.
rusage startClient(const std::filesystem::path& folder) {
  const std::string settings = folder / "settings", data = folder / "data", picture = folder / "login.png";
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("ostra");
  const pid_t client = fork();
  if (client == 0) {
    freopen("/dev/null", "w", stdout);
    freopen("/dev/null", "w", stderr);
    execl(program.c_str(), "ostra", "--offscreen", "--frames", "1", "--settings", settings.c_str(), "--data",
        data.c_str(), "--picture", picture.c_str(), nullptr);
    _exit(1);
  }
  int status = 0;
  rusage used{};
  if (client < 0 || wait4(client, &status, 0, &used) != client || status != 0)
    throw Error("The client failed with wait status {}", status);
  return used;
}

void measureStart() {
  const LocalService service({.answers = "content/service", .files = "packed"});
  const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("ostra-start-{}", getpid());
  replaceFile(folder / "settings/ServerPaths.json",
      fmt::format(R"({{"Test": {{"ServerPath": "{}/UserServer/dwr/{{0}}"}}}})", service.address()));

  std::vector<double> seconds;
  double megabytes = 0;
  for (int i = 0; i < repetitions(5); ++i) {
    const rusage used = startClient(folder);
    const auto in = [](const timeval& time) { return static_cast<double>(time.tv_sec) + time.tv_usec / 1e6; };
    seconds.push_back(in(used.ru_utime) + in(used.ru_stime));
    megabytes = std::max(megabytes, static_cast<double>(used.ru_maxrss) / 1024);
  }
  std::filesystem::remove_all(folder);
  printResult("processor_time_to_the_login", median(seconds), "s", 1.5);
  printResult("memory_at_the_login", megabytes, "MB", 250);
}

const BenchmarkSuite kStart("start", measureStart);

}  // namespace
}  // namespace Ostra::bench
