#pragma once

#include <filesystem>

#include "app/Platform.h"

namespace Ostra {

// The folders and the platform with which the client starts.
struct ClientStartOptions {
  // Folder for the files that the game writes, such as the player's settings.
  std::filesystem::path data = Platform::defaultDataFolder();
  std::filesystem::path package = "packed";  // the folder with the installed, packed content
  std::filesystem::path settings;            // a folder with resources that override the packed ones; empty: none
  PlatformKind platform = PlatformKind::Desktop;
};

// Starts the client in the current world. Call it once. Afterwards, the caller steps the world. To show it, the caller
// also creates a Window.
void startClient(const ClientStartOptions& settings);

}  // namespace Ostra
