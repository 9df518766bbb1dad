#include "FuzzTarget.h"
#include "interpreter/Domain.h"

// A script may say whatever it likes: it ends, within its limits, and the client is as before.
void Ostra::tryBytes(std::string_view bytes) {
  const auto domain = Domain::make({.memory = 16 << 20, .time = std::chrono::milliseconds(20)});
  domain->run(bytes, "fuzz.lua");
}
