#pragma once

#include <filesystem>
#include <string>

namespace Ostra {

enum class PlatformKind { Desktop, Editor, Android, Ios };
enum class NetworkKind { None, Mobile, Local };  // how the machine reaches others

// The machine that this runs on. A setting, read at start, so that each kind's behaviour can be had anywhere.
struct Platform {
  PlatformKind kind = PlatformKind::Desktop;
  std::string deviceModel = "Desktop";
  std::string deviceId;  // tells it from others: see ownDeviceId
  std::string operatingSystem;
  int memoryMegabytes = 0;
  int processors = 1;
  int processorMegahertz = 0;
  NetworkKind network = NetworkKind::Local;
  std::filesystem::path dataFolder;     // what the client keeps over restarts
  std::filesystem::path packageFolder;  // what was installed with it

  bool isEditor() const { return kind == PlatformKind::Editor; }

  // What the operating system says of this machine. The folders stay empty.
  static Platform detect();
  // $XDG_DATA_HOME/ostra, or its default below the home folder.
  static std::filesystem::path defaultDataFolder();
};

PlatformKind platformKindNamed(const std::string& name);  // "desktop", "editor", "android", "ios"; throws for others

}  // namespace Ostra
