#include "FuzzTarget.h"
#include "objects/Template.h"

// What could be read lives through a frame.
void Ostra::tryBytes(std::string_view bytes) {
  instantiate(*Template::read("fuzz", parseJson(bytes, "fuzz")));
  World::current().step(0.1);
}
