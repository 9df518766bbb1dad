#pragma once

#include "drawing/Renderer.h"
#include "ground/Ground.h"

namespace Ostra {

// The wall of a city whose gate stands: how a map shows it, and where the gate is. Nobody attacks it yet.
class CityWallCompleteScript : public ICityGate {
public:
  Ref<MeshRenderer> WallMeshRenderer;  // its stones, which tell the rank of who lives behind them
  Ref<Object> gate_point;

  void SetActive(bool value, const std::shared_ptr<Texture>& texture);

  std::optional<vec3> GetGatePos() const override;
  bool IsGateBreak() const override { return false; }
  bool Is_skip() const override { return false; }
  void SetShowSkipUI(bool) override {}
};

// What stands in its place as long as the gate is a ruin.
class CityWallRuinScript : public Component {
public:
  void SetActive(bool value) { object().setActive(value); }
};

}  // namespace Ostra
