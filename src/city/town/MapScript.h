#pragma once

#include "town/CityWall.h"

namespace Ostra {

// The parts and effects of a map. The component is at the root of the map's template. The effects are loaded after the
// map is shown.
class MapScript : public Component {
public:
  Ref<Object> MapMesh;
  Ref<Object> Particle;  // parent of the effects; each child has the name of the effect's template
  // The intact wall and the ruined wall of a city. Only one of them is visible. Null: the map has no city wall.
  Ref<Ostra::CityWallCompleteScript> CityWallCompleteScript;
  Ref<Ostra::CityWallRuinScript> CityWallRuinScript;
  Ref<Object> GatePlaces;  // each child is a hero position before the gate
  Ref<Object> Obstacles;   // meshes of the obstacles for this variant of the map, one child for each model

  Routine Init();
  // Shows the intact wall with this texture; `value` false: shows the ruin.
  void SetCityWallActive(bool value, const std::shared_ptr<Texture>& texture);

private:
  Routine fillParticles();
  bool isLoadParticle_ = false;  // all effects have been created
};

}  // namespace Ostra
