#include "values/Json.h"

#include "FuzzTarget.h"

// JSON that can be read must be readable again after writing.
void Ostra::tryBytes(std::string_view bytes) {
  const std::string written = writeJson(parseJson(bytes, "fuzz"), {.ascii = true});
  try {
    parseJson(written, "written");
  } catch (const Error&) {
    __builtin_trap();
  }
}
