#pragma once

#include "drawing/Texture.h"
#include "objects/Component.h"

namespace Ostra {

// At the root of a map's template: its parts, and its effects, which are filled in after the map is shown.
class MapScript : public Component {
public:
  Ref<Object> MapMesh;
  Ref<Object> Particle;  // each child is named after the template of its effect

  Routine Init();

private:
  Routine fillParticles();
  bool isLoadParticle_ = false;
};

}  // namespace Ostra
