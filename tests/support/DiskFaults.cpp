#include "DiskFaults.h"

#include <dlfcn.h>
#include <fcntl.h>
#include <sys/sendfile.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <climits>
#include <csignal>
#include <cstdarg>
#include <cstdio>
#include <stdexcept>
#include <string>
#include <string_view>

namespace {

enum class Fault { None, Crash, Full };
std::atomic<Fault> fault = Fault::None;
std::atomic<int> changesLeft = 0;  // number of changes to the disk until the fault
std::string onlyIn;                // the fault only counts changes in this folder; empty: it counts all changes
std::string unreadable;

bool isUnreadable(std::string_view path) { return !unreadable.empty() && path == unreadable; }

void expectFault(Fault kind, int change, const std::string& folder) {
  changesLeft = change;
  onlyIn = folder;
  fault = kind;
}

// Counts a change of this file. Returns the fault that happens at it.
Fault nextChange(std::string_view path) {
  return fault != Fault::None && path.starts_with(onlyIn) && --changesLeft <= 0 ? fault.load() : Fault::None;
}

std::string pathOf(int file) {
  char path[PATH_MAX];
  const ssize_t length = readlink(("/proc/self/fd/" + std::to_string(file)).c_str(), path, sizeof path);
  return {path, static_cast<size_t>(std::max<ssize_t>(length, 0))};
}

std::string pathIn(int folder, const char* path) {
  return *path == '/' || folder == AT_FDCWD ? path : pathOf(folder) + "/" + path;
}

[[noreturn]] void crash() {
  kill(getpid(), SIGKILL);
  for (;;) pause();
}

// Calls a function of the C library by its name. Functions in this file replace those of the C library, and call them
// this way.
template <class R, class... A>
R theirs(const char* name, A... arguments) {
  return reinterpret_cast<R (*)(A...)>(dlsym(RTLD_NEXT, name))(arguments...);
}

// Calls a function of the C library that needs free space on the disk, such as mkdir().
template <class R, class... A>
R add(std::string_view path, R failure, const char* name, A... arguments) {
  const Fault now = nextChange(path);
  if (now == Fault::Crash) crash();
  if (now == Fault::None) return theirs<R>(name, arguments...);
  errno = ENOSPC;
  return failure;
}

// Calls a function of the C library that changes the disk but needs no free space, such as rename().
template <class... A>
int change(std::string_view path, const char* name, A... arguments) {
  if (path == unreadable) unreadable.clear();  // a new file with this name will be readable
  if (nextChange(path) == Fault::Crash) crash();
  return theirs<int>(name, arguments...);
}

template <class... A>
int openWith(std::string_view path, const char* name, int flags, va_list& more, A... arguments) {
  if (isUnreadable(path)) {
    errno = EACCES;
    return -1;
  }
  const mode_t mode = flags & (O_CREAT | O_TMPFILE) ? va_arg(more, mode_t) : 0;
  return flags & (O_CREAT | O_TRUNC) ? add<int>(path, -1, name, arguments..., flags, mode)
                                     : theirs<int>(name, arguments..., flags, mode);
}

bool isRegular(int file) {
  struct stat status {};
  return fstat(file, &status) == 0 && S_ISREG(status.st_mode);
}

template <class... A>
ssize_t writeWith(const char* name, int file, const void* bytes, size_t count, A... at) {
  const Fault now = fault != Fault::None && isRegular(file) ? nextChange(pathOf(file)) : Fault::None;
  if (now == Fault::Full) {
    errno = ENOSPC;
    return -1;
  }
  const ssize_t written = theirs<ssize_t>(name, file, bytes, now == Fault::Crash ? count / 2 : count, at...);
  if (now == Fault::Crash) crash();
  return written;
}

}  // namespace

extern "C" {

int mkdir(const char* path, mode_t mode) noexcept { return add<int>(path, -1, "mkdir", path, mode); }
int rmdir(const char* path) noexcept { return change(path, "rmdir", path); }
int unlink(const char* path) noexcept { return change(path, "unlink", path); }
int unlinkat(int folder, const char* path, int flags) noexcept {
  return change(pathIn(folder, path), "unlinkat", folder, path, flags);
}
int remove(const char* path) noexcept { return change(path, "remove", path); }
int rename(const char* from, const char* to) noexcept { return change(to, "rename", from, to); }
int ftruncate(int file, off_t size) noexcept { return change(pathOf(file), "ftruncate", file, size); }

int open(const char* path, int flags, ...) {
  va_list more;
  va_start(more, flags);
  const int file = openWith(path, "open", flags, more, path);
  va_end(more);
  return file;
}

int open64(const char* path, int flags, ...) {
  va_list more;
  va_start(more, flags);
  const int file = openWith(path, "open64", flags, more, path);
  va_end(more);
  return file;
}

int openat(int folder, const char* path, int flags, ...) {
  va_list more;
  va_start(more, flags);
  const int file = openWith(pathIn(folder, path), "openat", flags, more, folder, path);
  va_end(more);
  return file;
}

FILE* fopen(const char* path, const char* mode) {
  if (isUnreadable(path)) return errno = EACCES, nullptr;
  return *mode == 'r' ? theirs<FILE*>("fopen", path, mode) : add<FILE*>(path, nullptr, "fopen", path, mode);
}

FILE* fopen64(const char* path, const char* mode) {
  if (isUnreadable(path)) return errno = EACCES, nullptr;
  return *mode == 'r' ? theirs<FILE*>("fopen64", path, mode) : add<FILE*>(path, nullptr, "fopen64", path, mode);
}

ssize_t write(int file, const void* bytes, size_t count) { return writeWith("write", file, bytes, count); }
ssize_t pwrite64(int file, const void* bytes, size_t count, off64_t at) {
  return writeWith("pwrite64", file, bytes, count, at);
}

ssize_t sendfile(int to, int from, off_t* offset, size_t count) noexcept {
  return add<ssize_t>(pathOf(to), -1, "sendfile", to, from, offset, count);
}
}

namespace Ostra {

void makeUnreadable(const std::string& file) { unreadable = file; }

bool crashesAt(int change, const std::function<void()>& work, const std::string& folder) {
  const pid_t child = fork();
  if (child < 0) throw std::runtime_error("No process for the crash");
  if (child == 0) {
    expectFault(Fault::Crash, change, folder);
    try {
      work();
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s\n", error.what());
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

bool withFullDisk(int change, const std::function<void()>& work, const std::string& folder) {
  expectFault(Fault::Full, change, folder);
  try {
    work();
  } catch (...) {
    fault = Fault::None;
    throw;
  }
  fault = Fault::None;
  return changesLeft <= 0;
}

}  // namespace Ostra
