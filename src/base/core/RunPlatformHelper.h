#pragma once

#include <cstdint>
#include <string>

namespace Ostra {

struct DeviceInfo {
  std::string DeviceModel;
  int32_t RAMSize = 0;  // in megabytes

  // Devices with little memory get simpler models and no shadows.
  bool hasLittleMemory() const { return RAMSize <= 1024; }
};

// The platform on which the client runs. It comes from a setting, so that the behaviour of each platform can be tried
// anywhere. Desktop counts as the Windows player.
class RunPlatformHelper {
public:
  static bool IsAndroid();
  static bool IsIPhone();
  static bool IsEditor();
  static bool IsWindows();  // true for PlatformKind::Desktop and PlatformKind::Editor
  static bool IsWindowsPlayer();
  static bool IsWindowsEditor();

  // Returns what the resource "DeviceInfo" says about this model of device. If the model isn't listed, returns the
  // entry for the platform. The resource is read at the first call.
  static const Ostra::DeviceInfo& DeviceInfo();
};

}  // namespace Ostra
