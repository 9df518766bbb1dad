#pragma once

#include <span>

namespace Ostra {

// What of this library starts with the client, in this order. To add something, add a row in PlayerServices.cpp.
struct PlayerService {
  const char* name;
  void (*start)();
};
std::span<const PlayerService> playerServices();

}  // namespace Ostra
