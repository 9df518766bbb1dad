#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

struct DeviceInfo {
  std::string DeviceModel;
  int32_t RAMSize = 0;  // in megabytes

  bool hasLittleMemory() const { return RAMSize <= 1024; }  // adornments are left out there
};

// Which machine this is. The platform is a setting: a desktop counts as a Windows player.
class RunPlatformHelper {
public:
  static bool IsAndroid();
  static bool IsIPhone();
  static bool IsEditor();
  static bool IsWindows();  // player or editor
  static bool IsWindowsPlayer();
  static bool IsWindowsEditor();

  // From the resource "DeviceInfo", by the device's model, else by its platform. Read when first asked for.
  static const Ostra::DeviceInfo& DeviceInfo();
};

}  // namespace Ostra
