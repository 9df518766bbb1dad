#pragma once

#include <memory>
#include <string>

#include "drawing/Material.h"
#include "drawing/Texture.h"
#include "resources/Asset.h"
#include "values/OrderedMap.h"

namespace Ostra {

// How surfaces are drawn. Materials refer to a shader by name. Some shaders are built in. A file such as
// "Gray.shader.json" defines a new shader:
//
//   { "lit": false, "queue": 3000, "properties": { "_Power": 1 },
//     "surface": "color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.3, 0.59, 0.11))), _Power);" }
//
// "surface" is GLSL code, or a list of lines. It can change these variables:
//
//   color     the colour of the pixel; the texture and the tint are already applied
//   glow      light that the surface emits, if "lit" is true
//
// It can read the properties and these variables:
//
//   place     position in the world
//   uv        texture coordinates
//   time      seconds
//   lamps     brightness of lamps: 0 by day, 1 at night
//   horizon   colour of the sky at the horizon
//   zenith    colour of the sky above
//   lit       x: how far the surface faces upwards; y: how far it faces the sun
//   baked     true: the surface has a lightmap
//   pattern   x, y, z or w is 1 on a surface with tiles, bricks, slabs or planks
//
// Further textures are listed by name: "textures": { "_MainTex2": "Maps/Ground" } allows texture(_MainTex2, uv).
class Shader : public Asset {
public:
  enum class Blend { SeeThrough, Add };

  bool lit = true;          // true: the sun and the sky light the surface
  int queue = 2000;         // initial render queue of its materials
  bool doubleSided = true;  // false: only front faces are visible
  Blend blend = Blend::SeeThrough;
  bool hidesItself = false;  // for transparent closed bodies; true: the near side hides the far side
  bool isLamplight = false;  // only drawn while Sun::lamps is above 0
  OrderedMap<std::string, float> properties;
  OrderedMap<std::string, std::shared_ptr<Texture>> textures;  // defaults for materials without a texture of that name
  std::string surface;

  // Returns the built-in shader or the resource of that name; "Default" if there is none.
  static std::shared_ptr<const Shader> named(const std::string& name);
  std::shared_ptr<Material> makeMaterial() const;
};

}  // namespace Ostra
