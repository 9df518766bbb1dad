#include "core/RunPlatformHelper.h"

#include "app/Platform.h"
#include "core/TextResource.h"

namespace Ostra {

namespace {

bool isPlatform(PlatformKind kind) { return service<Platform>().kind == kind; }

Ostra::DeviceInfo findDevice() {
  const auto devices = readTextResource<OrderedMap<std::string, DeviceInfo>>("DeviceInfo");
  const std::string fallback = isPlatform(PlatformKind::Android) ? "Unknown_Android"
                               : isPlatform(PlatformKind::Ios)   ? "Unknown_iPhone"
                                                                 : "Unknown";
  if (devices)
    for (const std::string& model : {service<Platform>().deviceModel, fallback})
      if (const DeviceInfo* found = devices->find(model)) return *found;
  return {"UnknownNull", 2048};
}

Global<std::optional<DeviceInfo>> deviceInfo;

}  // namespace

bool RunPlatformHelper::IsAndroid() { return isPlatform(PlatformKind::Android); }
bool RunPlatformHelper::IsIPhone() { return isPlatform(PlatformKind::Ios); }
bool RunPlatformHelper::IsEditor() { return isPlatform(PlatformKind::Editor); }
bool RunPlatformHelper::IsWindows() { return IsWindowsPlayer() || IsWindowsEditor(); }
bool RunPlatformHelper::IsWindowsPlayer() { return isPlatform(PlatformKind::Desktop); }
bool RunPlatformHelper::IsWindowsEditor() { return IsEditor(); }

const Ostra::DeviceInfo& RunPlatformHelper::DeviceInfo() {
  if (!*deviceInfo) *deviceInfo = findDevice();
  return **deviceInfo;
}

const MemberTable<DeviceInfo> kDeviceInfo = Members<&DeviceInfo::DeviceModel, &DeviceInfo::RAMSize>{};
const MemberTable<RunPlatformHelper> kRunPlatformHelper = Members<&RunPlatformHelper::IsAndroid,
    &RunPlatformHelper::IsIPhone, &RunPlatformHelper::IsEditor, &RunPlatformHelper::IsWindows,
    &RunPlatformHelper::IsWindowsPlayer, &RunPlatformHelper::IsWindowsEditor, &RunPlatformHelper::DeviceInfo>{};

}  // namespace Ostra
