#include "FuzzTarget.h"
#include "objects/Template.h"
#include "resources/Archive.h"
#include "resources/Resources.h"

// Bytes that begin with "{" are read as ".gltf", all others as ".glb".
void Ostra::tryBytes(std::string_view bytes) {
  const char* name = bytes.starts_with("{") ? "Knight.gltf" : "Knight.glb";
  const auto archive = Archive::of(Archive::write({{name, std::string(bytes)}}), "fuzz");
  if (const auto model = archive->load<Template>("Knight")) instantiate(*model);
}
