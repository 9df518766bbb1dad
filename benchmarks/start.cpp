#include <fcntl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <vector>

#include "Bench.h"
#include "service/LocalService.h"
#include "values/Error.h"
#include "values/Json.h"
#include "world/Files.h"

namespace Ostra::bench {
namespace {

namespace fs = std::filesystem;

// A program of this build, with nothing to say.
rusage run(const std::string& name, const std::vector<std::string>& arguments) {
  std::string program = fs::canonical("/proc/self/exe").parent_path() / name;
  std::vector<char*> words{program.data()};
  for (const std::string& argument : arguments) words.push_back(const_cast<char*>(argument.c_str()));
  words.push_back(nullptr);
  const pid_t child = fork();
  if (child == 0) {
    const int nowhere = open("/dev/null", O_WRONLY);
    dup2(nowhere, STDOUT_FILENO);
    dup2(nowhere, STDERR_FILENO);
    execv(program.c_str(), words.data());
    _exit(1);
  }
  int status = 0;
  rusage used{};
  if (child < 0 || wait4(child, &status, 0, &used) != child || status != 0) throw Error("Running {} failed", name);
  return used;
}

// The client itself, from its start until the clouds have parted before the login.
const Set kStart("start", [] {
  const fs::path folder = fs::temp_directory_path() / "ostra-bench-start";
  fs::remove_all(folder);
  run("pack", {"content", folder / "packed"});
  const LocalService service({.answers = "content/service", .files = folder / "packed"});
  replaceFile(folder / "settings/ServerPaths.json",
      writeJson(JsonObject{{"Test", {{"ServerPath", service.address() + "/UserServer/dwr/{0}"}}}}));

  std::vector<double> seconds, megabytes;
  for (int i = 0; i < 5; ++i) {
    const rusage used = run("ostra", {"--offscreen", "--frames", "1", "--package", folder / "packed", "--settings",
                                         folder / "settings", "--data", folder / "data"});
    const auto of = [](const timeval& time) {
      return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) / 1e6;
    };
    seconds.push_back(of(used.ru_utime) + of(used.ru_stime));
    megabytes.push_back(static_cast<double>(used.ru_maxrss) / 1024);
  }
  fs::remove_all(folder);
  figure("start_processor_time", median(seconds), "s", 1.5);
  figure("start_memory", median(megabytes), "MB", 250);
});

}  // namespace
}  // namespace Ostra::bench
