#include "Crash.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <sys/sendfile.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <cstdarg>
#include <cstdlib>
#include <stdexcept>

namespace {

std::atomic<int> changesLeft = 0;  // 0: no crash comes

[[gnu::constructor]] void readSetting() {
  if (const char* change = std::getenv("OSTRA_CRASH_AT")) changesLeft = std::atoi(change);
}

bool isLastChange() { return changesLeft > 0 && changesLeft.fetch_sub(1) == 1; }

[[noreturn]] void crash() {
  kill(getpid(), SIGKILL);
  for (;;) pause();
}

// The system's own function, which the one of the same name below stands before.
template <class R, class... A>
R theirs(const char* name, A... arguments) {
  return reinterpret_cast<R (*)(A...)>(dlsym(RTLD_NEXT, name))(arguments...);
}

template <class... A>
int change(const char* name, A... arguments) {
  if (isLastChange()) crash();
  return theirs<int>(name, arguments...);
}

template <class... A>
int openWith(const char* name, int flags, va_list& more, A... arguments) {
  const mode_t mode = flags & (O_CREAT | O_TMPFILE) ? va_arg(more, mode_t) : 0;
  if (flags & (O_CREAT | O_TRUNC) && isLastChange()) crash();
  return theirs<int>(name, arguments..., flags, mode);
}

bool isRegular(int file) {
  struct stat status{};
  return fstat(file, &status) == 0 && S_ISREG(status.st_mode);
}

}  // namespace

extern "C" {

int mkdir(const char* path, mode_t mode) noexcept { return change("mkdir", path, mode); }
int rmdir(const char* path) noexcept { return change("rmdir", path); }
int unlink(const char* path) noexcept { return change("unlink", path); }
int unlinkat(int folder, const char* path, int flags) noexcept { return change("unlinkat", folder, path, flags); }
int remove(const char* path) noexcept { return change("remove", path); }
int rename(const char* from, const char* to) noexcept { return change("rename", from, to); }
int ftruncate(int file, off_t size) noexcept { return change("ftruncate", file, size); }

int open(const char* path, int flags, ...) {
  va_list more;
  va_start(more, flags);
  const int file = openWith("open", flags, more, path);
  va_end(more);
  return file;
}

int open64(const char* path, int flags, ...) {
  va_list more;
  va_start(more, flags);
  const int file = openWith("open64", flags, more, path);
  va_end(more);
  return file;
}

int openat(int folder, const char* path, int flags, ...) {
  va_list more;
  va_start(more, flags);
  const int file = openWith("openat", flags, more, folder, path);
  va_end(more);
  return file;
}

FILE* fopen(const char* path, const char* mode) {
  if (*mode != 'r' && isLastChange()) crash();
  return theirs<FILE*>("fopen", path, mode);
}

FILE* fopen64(const char* path, const char* mode) {
  if (*mode != 'r' && isLastChange()) crash();
  return theirs<FILE*>("fopen64", path, mode);
}

ssize_t write(int file, const void* bytes, size_t count) {
  if (changesLeft > 0 && isRegular(file) && isLastChange()) {
    theirs<ssize_t>("write", file, bytes, count / 2);
    crash();
  }
  return theirs<ssize_t>("write", file, bytes, count);
}

ssize_t sendfile(int to, int from, off_t* offset, size_t count) noexcept {
  if (isLastChange()) crash();
  return theirs<ssize_t>("sendfile", to, from, offset, count);
}
}

namespace Ostra {

bool crashesAt(int change, const std::function<void()>& work) {
  const pid_t child = fork();
  if (child < 0) throw std::runtime_error("No process for the crash");
  if (child == 0) {
    changesLeft = change;
    try {
      work();
    } catch (...) {
      _exit(1);
    }
    _exit(0);
  }
  int status = 0;
  waitpid(child, &status, 0);
  if (WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL) return true;
  if (!WIFEXITED(status) || WEXITSTATUS(status) != 0) throw std::runtime_error("The work failed before it could crash");
  return false;
}

}  // namespace Ostra
