#pragma once

#include <filesystem>
#include <string>

namespace Ostra {

enum class PlatformKind { Desktop, Editor, Android, Ios };
enum class NetworkKind { None, Mobile, Local };  // the kind of network connection; Local: Wi-Fi or cable

// Describes the device. The kind is a setting that is read at start, so that the behaviour of each platform can be
// tried anywhere.
struct Platform {
  PlatformKind kind = PlatformKind::Desktop;
  std::string deviceModel = "Desktop";
  std::string deviceId;  // a random id of this device: see ownDeviceId
  std::string operatingSystem;
  int memoryMegabytes = 0;
  int processors = 1;
  int processorMegahertz = 0;
  NetworkKind network = NetworkKind::Local;
  std::filesystem::path dataFolder;     // the client stores its files here
  std::filesystem::path packageFolder;  // the installed files

  bool isEditor() const { return kind == PlatformKind::Editor; }

  // Returns the properties of this machine. The folders stay empty.
  static Platform detect();
  // Returns $XDG_DATA_HOME/ostra, or its default in the home folder.
  static std::filesystem::path defaultDataFolder();
};

// "desktop", "editor", "android" or "ios"; throws for other names.
PlatformKind platformKindNamed(const std::string& name);

}  // namespace Ostra
