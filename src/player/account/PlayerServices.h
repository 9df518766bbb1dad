#pragma once

#include <span>

namespace Ostra {

// A part of this library that must be started with the client. PlayerServices.cpp lists all of them in the order in
// which they start.
struct StartupStep {
  const char* name;
  void (*start)();
};
std::span<const StartupStep> playerServices();

}  // namespace Ostra
