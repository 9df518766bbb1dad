#include "FuzzTarget.h"
#include "objects/Template.h"

// A template that can be read must run for a frame without a crash.
void Ostra::tryBytes(std::string_view bytes) {
  instantiate(*Template::read("fuzz", parseJson(bytes, "fuzz")));
  World::current().step(0.1);
}
