#pragma once

#include <span>

namespace Ostra {

// The services of this library that start with the client, in this order. To add a service, add a row in
// PlayerServices.cpp.
struct StartupService {
  const char* name;
  void (*start)();
};
std::span<const StartupService> playerServices();

}  // namespace Ostra
