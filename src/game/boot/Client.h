#pragma once

#include <filesystem>

#include "app/Platform.h"

namespace Ostra {

// Paths and platform of the client.
struct ClientSettings {
  std::filesystem::path data = Platform::defaultDataFolder();  // the folder for the player's files
  std::filesystem::path package = "packed";                    // the folder with the installed, packed content
  std::filesystem::path settings;  // A folder with resources that override the packed ones; empty: none.
  PlatformKind platform = PlatformKind::Desktop;
};

// Starts the client in the current world. Afterwards, the caller only has to step the world.
void startClient(const ClientSettings& settings);

}  // namespace Ostra
