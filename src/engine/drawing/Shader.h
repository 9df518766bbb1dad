#pragma once

#include <memory>
#include <string>

#include "drawing/Material.h"
#include "drawing/Texture.h"
#include "resources/Asset.h"
#include "values/OrderedMap.h"

namespace Ostra {

// How surfaces are drawn, found by the name that materials give. A few are built in; a file "Gray.shader.json" holds
// another one:
//
//   { "lit": false, "queue": 3000, "properties": { "_Power": 1 },
//     "surface": "color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), _Power);" }
//
// The surface is a piece of GLSL. It may change `color`, which comes textured and tinted, and `glow`, which the light
// leaves alone, and read `place` (in the world), `uv`, `time` in seconds, `lamps`, `horizon` and `zenith` (of the Sun),
// `lit` (how far it looks up, and into the sun), `baked` (whether a picture tells how light it is there, spots and
// all), `pattern` (of shapes: 1 for the one that a face has, else 0) and the properties. Further textures are named,
// too: "textures": { "_MainTex2": "Maps/Ground" } lets it say texture(_MainTex2, uv). Long surfaces are written as a
// list of lines.
class Shader : public Asset {
public:
  enum class Blend { SeeThrough, Add };

  bool lit = true;          // by sun and sky
  int queue = 2000;         // what its materials start with
  bool doubleSided = true;  // else only the front is seen
  Blend blend = Blend::SeeThrough;
  bool hidesItself = false;  // though it is see-through: of a whole body one sees only the outside
  bool isLamplight = false;  // not drawn while the lamps of the Sun are out
  OrderedMap<std::string, float> properties;
  OrderedMap<std::string, std::shared_ptr<Texture>> textures;  // what materials without one of that name have
  std::string surface;

  // The built-in one, else the resource of that name; "Default" when there is none.
  static std::shared_ptr<const Shader> named(const std::string& name);
  std::shared_ptr<Material> makeMaterial() const;
};

}  // namespace Ostra
