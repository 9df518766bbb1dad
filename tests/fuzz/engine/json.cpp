#include "values/Json.h"

#include "FuzzTarget.h"

// What could be read can be written, and that can be read.
void Ostra::tryBytes(std::string_view bytes) {
  const std::string written = writeJson(parseJson(bytes, "fuzz"), {.ascii = true});
  try {
    parseJson(written, "written");
  } catch (const Error&) {
    __builtin_trap();
  }
}
