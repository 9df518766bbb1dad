#include "boot/Client.h"

#include "app/Preferences.h"
#include "channels/Channel.h"
#include "channels/SDKSimulator.h"
#include "objects/Scenes.h"
#include "resources/Archive.h"
#include "scenes/GameScenes.h"
#include "world/Global.h"

namespace Ostra {

void startClient(const ClientStartOptions& settings) {
  Platform& platform = service<Platform>() = Platform::detect();
  platform.kind = settings.platform;
  platform.dataFolder = settings.data;
  platform.packageFolder = settings.package;
  platform.deviceId = ownDeviceId();

  Resources& resources = service<Resources>();
  if (!settings.settings.empty()) resources.add(std::make_unique<FolderSource>(settings.settings));
  resources.add(Archive::open(settings.package / "resources"));
  if (!Channel::Instance())
    throw Error("The resource SDKConfig doesn't name a known edition. It must contain the name of a ChannelType.");

  if (platform.isPhone() && !deviceSDKs().call) SDKSimulator::Instance().install();

  service<Scenes>().load(OstraSceneNames::GameStart);
}

}  // namespace Ostra
