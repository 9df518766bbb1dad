#include "FuzzTarget.h"
#include "interpreter/ScriptDomain.h"

// Any script must end within its limits and must not affect the client.
void Ostra::tryBytes(std::string_view bytes) {
  const auto domain = ScriptDomain::make({.memory = 16 << 20, .time = std::chrono::milliseconds(20)});
  domain->run(bytes, "fuzz.lua");
}
