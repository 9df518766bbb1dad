#include "RaidSimulatorProcess.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <cerrno>
#include <csignal>
#include <cstring>

#include "values/Error.h"
#include "world/Files.h"

extern char** environ;

namespace Ostra {

namespace fs = std::filesystem;

JsonArray RaidSimulatorProcess::play(const JsonObject& match) {
  const fs::path folder = fs::temp_directory_path() / fmt::format("ostra-raid-{}-{}", getpid(), fmt::ptr(this));
  const std::string asked = folder / "match.json", told = folder / "log.json";
  const struct Cleaner {
    const fs::path& folder;
    ~Cleaner() {
      std::error_code error;
      fs::remove_all(folder, error);
    }
  } cleaner{folder};
  replaceFile(asked, writeJson(match));

  std::array<std::string, 7> words{program_.string(), "raid", asked, "--log", told, "--package", package_.string()};
  std::array<char*, words.size() + 1> arguments{};
  std::ranges::transform(words, arguments.begin(), [](std::string& word) { return word.data(); });
  {
    // The program gets only the standard streams. If it inherited the connections of the players, the service couldn't
    // close them before the end of the simulation.
    posix_spawn_file_actions_t actions;
    posix_spawn_file_actions_init(&actions);
    posix_spawn_file_actions_addclosefrom_np(&actions, STDERR_FILENO + 1);
    const std::scoped_lock lock(mutex_);
    pid_t started = 0;
    const int error =
        isOver_ ? ECANCELED : posix_spawn(&started, arguments[0], &actions, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&actions);
    if (error != 0) throw Error("Starting {} failed: {}", program_.string(), std::strerror(error));
    process_ = started;
  }
  siginfo_t info{};
  waitid(P_PID, static_cast<id_t>(process_), &info, WEXITED | WNOWAIT);
  {
    // The lock keeps end() from killing a wrong process: after waitpid, another process may get the same id.
    const std::scoped_lock lock(mutex_);
    waitpid(std::exchange(process_, 0), nullptr, 0);
  }
  const auto log = readFile(told);
  if (!log) throw Error("{} ended without writing the log of the raid", program_.string());
  return parseJson(*log, "the log of a raid").as_array();
}

void RaidSimulatorProcess::end() {
  const std::scoped_lock lock(mutex_);
  isOver_ = true;
  if (process_ != 0) kill(process_, SIGKILL);
}

}  // namespace Ostra
