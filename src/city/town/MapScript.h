#pragma once

#include "town/CityWall.h"

namespace Ostra {

// The parts and effects of a map, at the root of its template. The effects are loaded after the map is shown.
class MapScript : public Component {
public:
  Ref<Object> MapMesh;
  Ref<Object> Particle;  // the name of each child is the template of its effect
  // The intact wall and the ruined wall of a city, of which one is visible. Null in other maps.
  Ref<Ostra::CityWallCompleteScript> CityWallCompleteScript;
  Ref<Ostra::CityWallRuinScript> CityWallRuinScript;
  Ref<Object> GatePlaces;  // each child is a place for a hero before the gate
  Ref<Object> Obstacles;   // meshes for the obstacles of this land, one child for each model

  Routine Init();
  void SetCityWallActive(bool value, const std::shared_ptr<Texture>& texture);  // false: shows the ruin

private:
  Routine fillParticles();
  bool isLoadParticle_ = false;  // all anchors have their effects
};

}  // namespace Ostra
