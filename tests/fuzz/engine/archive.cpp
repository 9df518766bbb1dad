#include "FuzzTarget.h"
#include "resources/Archive.h"

void Ostra::tryBytes(std::string_view bytes) {
  const auto archive = Archive::of(std::string(bytes), "fuzz");
  for (const std::string& file : archive->files()) archive->read(file);
}
