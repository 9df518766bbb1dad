#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

struct DeviceInfo {
  std::string DeviceModel;
  int32_t RAMSize = 0;  // in megabytes

  bool hasLittleMemory() const { return RAMSize <= 1024; }  // decorations are left out on such devices
};

// The platform on which the client runs. It comes from a setting, so that the behaviour of each platform can be tried
// anywhere. Desktop counts as the Windows player.
class RunPlatformHelper {
public:
  static bool IsAndroid();
  static bool IsIPhone();
  static bool IsEditor();
  static bool IsWindows();  // player or editor
  static bool IsWindowsPlayer();
  static bool IsWindowsEditor();

  // Returns the entry of the resource "DeviceInfo" for the device's model, else the entry for its platform. The
  // resource is read at the first call.
  static const Ostra::DeviceInfo& DeviceInfo();
};

}  // namespace Ostra
