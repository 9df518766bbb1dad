#include "town/CityWall.h"

#include "ground/GameSceneHelper.h"

namespace Ostra {

void CityWallCompleteScript::SetActive(bool value, const std::shared_ptr<Texture>& texture) {
  object().setActive(value);
  if (WallMeshRenderer && texture) WallMeshRenderer->material()->set("_MainTex", texture);
}

std::optional<vec3> CityWallCompleteScript::GetGatePos() const {
  if (!gate_point || !GameSceneHelper::IsHasGate()) return std::nullopt;
  return gate_point->transform.position();
}

const Described<CityWallCompleteScript> kCityWallCompleteScript =
    Members<&CityWallCompleteScript::WallMeshRenderer, &CityWallCompleteScript::gate_point>{};

const Described<CityWallRuinScript> kCityWallRuinScript = {};

}  // namespace Ostra
