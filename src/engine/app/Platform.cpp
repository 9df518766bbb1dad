#include "app/Platform.h"

#include <sys/utsname.h>
#include <unistd.h>

#include <cmath>
#include <cstdlib>
#include <fstream>
#include <thread>

#include "reflection/Type.h"
#include "values/Error.h"

namespace Ostra {

namespace {

std::string firstLine(const char* path) {
  std::ifstream file(path);
  std::string line;
  std::getline(file, line);
  return line;
}

}  // namespace

Platform Platform::detect() {
  Platform platform;
  const std::string model = firstLine("/sys/class/dmi/id/product_name");
  if (!model.empty()) platform.deviceModel = model;
  utsname system{};
  if (uname(&system) == 0) platform.operatingSystem = fmt::format("{} {}", system.sysname, system.release);
  platform.memoryMegabytes =
      toInt(static_cast<double>(sysconf(_SC_PHYS_PAGES)) * static_cast<double>(sysconf(_SC_PAGESIZE)) / 1048576);
  platform.processors = static_cast<int>(std::max(1u, std::thread::hardware_concurrency()));
  const std::string kilohertz = firstLine("/sys/devices/system/cpu/cpu0/cpufreq/cpuinfo_max_freq");
  if (!kilohertz.empty()) platform.processorMegahertz = std::atoi(kilohertz.c_str()) / 1000;
  return platform;
}

std::filesystem::path Platform::defaultDataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::filesystem::path(data) / "ostra";
  const char* home = std::getenv("HOME");
  return std::filesystem::path(home && *home ? home : ".") / ".local/share/ostra";
}

PlatformKind platformKindNamed(const std::string& name) {
  for (const EnumMember& kind : typeOf<PlatformKind>().enumMembers())
    if (kind.name == name) return static_cast<PlatformKind>(kind.value);
  throw Error("Unknown platform '{}'. Use desktop, editor, android or ios.", name);
}

const EnumTable<PlatformKind> kPlatformKind = {
    {"desktop", PlatformKind::Desktop},
    {"editor", PlatformKind::Editor},
    {"android", PlatformKind::Android},
    {"ios", PlatformKind::Ios},
};

}  // namespace Ostra
