#pragma once

#include <filesystem>

#include "app/Platform.h"

namespace Ostra {

// Where the client finds itself, whichever program it runs in.
struct ClientSettings {
  std::filesystem::path data = Platform::defaultDataFolder();  // what the player has
  std::filesystem::path package = "packed";                    // what was installed: the packed content
  std::filesystem::path settings;  // a folder with resources that come before the packed ones; empty: none
  PlatformKind platform = PlatformKind::Desktop;
};

// Begins the client in the current world: from here on that only has to be stepped.
void startClient(const ClientSettings& settings);

}  // namespace Ostra
