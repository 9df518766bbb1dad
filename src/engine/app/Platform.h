#pragma once

#include <filesystem>
#include <string>

namespace Ostra {

enum class PlatformKind { Desktop, Editor, Android, Ios };
enum class NetworkKind { None, Mobile, Local };  // the kind of network connection; Local: Wi-Fi or cable

// Describes the device. Its kind is a setting that is read at start, so a desktop computer can also behave like a
// phone.
struct Platform {
  PlatformKind kind = PlatformKind::Desktop;
  std::string deviceModel = "Desktop";
  std::string deviceId;  // a random id of this device, see ownDeviceId(); set at start-up
  std::string operatingSystem;
  int memoryMegabytes = 0;
  int processors = 1;
  int processorMegahertz = 0;
  NetworkKind network = NetworkKind::Local;
  std::filesystem::path dataFolder;     // the client stores its files here
  std::filesystem::path packageFolder;  // the installed program's content, such as resources

  bool isEditor() const { return kind == PlatformKind::Editor; }
  // The screen of a phone never changes its size.
  bool isPhone() const { return kind == PlatformKind::Android || kind == PlatformKind::Ios; }

  // Returns the properties of this machine. The folders and the device id stay empty.
  static Platform detect();
  // Returns $XDG_DATA_HOME/ostra, or its default in the home folder.
  static std::filesystem::path defaultDataFolder();
};

// Converts "desktop", "editor", "android" or "ios". Throws for other names.
PlatformKind platformKindNamed(const std::string& name);

}  // namespace Ostra
