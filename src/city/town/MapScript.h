#pragma once

#include "town/CityWall.h"

namespace Ostra {

// At the root of a map's template: its parts, and its effects, which are filled in after the map is shown.
class MapScript : public Component {
public:
  Ref<Object> MapMesh;
  Ref<Object> Particle;  // each child is named after the template of its effect
  // One of the two stands around a city. None in other maps.
  Ref<Ostra::CityWallCompleteScript> CityWallCompleteScript;
  Ref<Ostra::CityWallRuinScript> CityWallRuinScript;
  Ref<Object> GatePlaces;  // its children are where heroes stand before the gate
  Ref<Object> Obstacles;   // which look different in this land: a child for each model, with its mesh

  Routine Init();
  void SetCityWallActive(bool value, const std::shared_ptr<Texture>& texture);  // else its ruin

private:
  Routine fillParticles();
  bool isLoadParticle_ = false;  // each anchor has its effect
};

}  // namespace Ostra
